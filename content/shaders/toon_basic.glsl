// shader: Toon/Basic
// property: _MainTex texture white
// property: _Color color 1 1 1 1
// property: _EmissionColor color 0 0 0 0
// property: _UsePartialColorEx float 1
// property: _SideColor color 0.247 0.498 0.839 1
// property: _EnemyColor color 0.824 0.282 0.247 1
// keyword: PARTIAL_COLOR_EXTEND

// Painted wood: plain colours under soft light. A face has one colour, so light is reckoned per vertex.
across vec2 vUv;
across vec3 vLight, vWorld;

#ifdef VERTEX
void main() {
  mat4 place = toWorld();
  vWorld = (place * vec4(aPosition, 1.0)).xyz;
  vLight = lit(normalize(mat3(place) * aNormal), vWorld);
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
void main() {
  vec3 paint = texture(_MainTex, vUv).rgb;
#ifdef PARTIAL_COLOR_EXTEND
  // The enemy's units wear red wherever ours wear blue.
  vec3 off = abs(paint - _SideColor.rgb);
  if (_UsePartialColorEx > 0.5 && max(off.r, max(off.g, off.b)) < 0.02)
    paint = _EnemyColor.rgb;
#endif
  vec3 color = paint * _Color.rgb * vLight + _EmissionColor.rgb * _EmissionColor.a;
  oColor = vec4(fogged(color, vWorld), 1.0);
}
#endif
