// shader: Town/Ground
// property: _Color color 0.498 0.698 0.353 1
// property: _SecondColor color 0.44 0.64 0.31 1
// property: _PatchSize float 6
// property: _SunMap texture white
// property: _SunMapX vector
// property: _SunMapY vector
// keyword: SHADOWS

// Painted ground in two tones. Light and air change slowly over it, so they are reckoned per vertex; the shadows
// come from a picture that the sun sees.
// Lamps leave it alone: they would light its few corners, not the spot below them.
across vec3 vShade, vSun, vAir;
across vec2 vPatch, vSpot;

#ifdef VERTEX
void main() {
  mat4 place = toWorld();
  vec3 world = (place * vec4(aPosition, 1.0)).xyz;
  vAir = fogged(vec3(0.0), world);
  vec3 clear = fogged(vec3(1.0), world) - vAir;
  vShade = uAmbient.rgb * clear;
  vSun = sunlit(normalize(mat3(place) * aNormal)) * clear - vShade;
  vPatch = world.xz / _PatchSize;
  vSpot = vec2(dot(vec4(world, 1.0), _SunMapX), dot(vec4(world, 1.0), _SunMapY));
  gl_Position = onScreen(world);
}
#endif

#ifdef FRAGMENT
void main() {
  // Two waves that bend each other: soft blots with a brushed edge.
  float wave = sin(vPatch.x * 2.1 + sin(vPatch.y * 1.3)) + sin(vPatch.y * 1.7 - vPatch.x * 0.6);
  vec3 paint = mix(_Color.rgb, _SecondColor.rgb, smoothstep(-0.1, 0.3, wave));
  vec3 light = vShade + vSun;
#ifdef SHADOWS
  light -= vSun * textureLod(_SunMap, vSpot, 0.0).a;
#endif
  oColor = vec4(paint * light + vAir, 1.0);
}
#endif
