// shader: Custom/Ground
// property: _MainTex texture white
// property: _Color color 0.498 0.698 0.353 1
// property: _SecondColor color 0.357 0.549 0.275 1
// property: _PatchSize float 6

// A meadow in two greens with soft patches. Lamps and light maps lie on it.
across vec2 vUv, vUv2;
across vec3 vNormal, vWorld;

#ifdef VERTEX
void main() {
  mat4 place = toWorld();
  vWorld = (place * vec4(aPosition, 1.0)).xyz;
  vNormal = normalize(mat3(place) * aNormal);
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  vUv2 = aUv2;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
void main() {
  // Three waves that never meet in the same way again.
  vec2 at = vWorld.xz / max(_PatchSize, 0.01);
  float wave = sin(at.x * 2.1 + sin(at.y * 1.3)) + sin(at.y * 1.7 - at.x * 0.6) + sin(at.x * 0.9 + at.y * 2.9);
  vec3 grass = mix(_Color.rgb, _SecondColor.rgb, smoothstep(-0.4, 0.9, wave) * 0.5);
  vec3 color = texture(_MainTex, vUv).rgb * grass * lit(vNormal, vWorld) * lightMap(vUv2);
  oColor = vec4(fogged(color, vWorld), 1.0);
}
#endif
