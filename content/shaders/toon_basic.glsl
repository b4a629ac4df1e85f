// shader: Toon/Basic
// property: _MainTex texture white
// property: _Color color 1 1 1 1
// property: _EmissionColor color 0 0 0 0
// property: _EmissionStrength float 1
// property: _KeepSide float 0
// property: _UsePartialColorEx float 1
// property: _SideColor color 0.247 0.498 0.839 1
// property: _EnemyColor color 0.824 0.282 0.247 1
// keyword: PARTIAL_COLOR_EXTEND

// Painted wood: plain colours under soft light. A face has one colour, so light is reckoned per vertex.
// The side colour shows through ice or honey by the share _KeepSide.
across vec3 vColor;
#ifdef VERTEX
void main() {
  mat4 place = toWorld();
  vec3 world = (place * vec4(aPosition, 1.0)).xyz;
  vec3 paint = textureLod(_MainTex, aUv * _MainTex_Area.xy + _MainTex_Area.zw, 0.0).rgb;
  vec3 off = abs(paint - _SideColor.rgb);
  float side = step(max(off.r, max(off.g, off.b)), 0.02);
#ifdef PARTIAL_COLOR_EXTEND
  paint = mix(paint, _EnemyColor.rgb, side * step(0.5, _UsePartialColorEx));
#endif
  vec3 bare = paint * lit(normalize(mat3(place) * aNormal), world);
  vec3 coated = bare * _Color.rgb + _EmissionColor.rgb * _EmissionColor.a * _EmissionStrength;
  vColor = fogged(mix(coated, bare, side * _KeepSide), world);
  gl_Position = onScreen(world);
}
#endif

#ifdef FRAGMENT
void main() { oColor = vec4(vColor, 1.0); }
#endif
