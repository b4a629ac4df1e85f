// shader: Town/Ground
// property: _Color color 0.498 0.698 0.353 1
// property: _SecondColor color 0.42 0.62 0.30 1
// property: _PatchSize float 6
// property: _SunMap texture white
// property: _Shadow float 0
// property: _SunMapX vector 0 0 0 0
// property: _SunMapY vector 0 0 0 0

across vec3 vAir, vClear, vWorld;
across vec3 vShade, vSun;

#ifdef VERTEX
void main() {
  mat4 place = toWorld();
  vWorld = (place * vec4(aPosition, 1.0)).xyz;
  vec3 normal = normalize(mat3(place) * aNormal);
  vShade = uAmbient.rgb;
  vSun = lit(normal, vWorld) - vShade;
  vAir = fogged(vec3(0.0), vWorld);
  vClear = fogged(vec3(1.0), vWorld) - vAir;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
void main() {
  vec2 at = vWorld.xz / _PatchSize;
  float wave = sin(at.x * 2.1 + sin(at.y * 1.3)) + sin(at.y * 1.7 - at.x * 0.6);
  vec3 paint = mix(_Color.rgb, _SecondColor.rgb, smoothstep(-0.1, 0.3, wave));
  vec4 spot = vec4(vWorld, 1.0);
  float shadow = texture(_SunMap, vec2(dot(spot, _SunMapX), dot(spot, _SunMapY))).a * _Shadow;
  oColor = vec4(paint * (vShade + vSun * (1.0 - shadow)) * vClear + vAir, 1.0);
}
#endif
