// shader: Custom/BumpedSpecularEmission
// property: _MainTex texture white
// property: _BumpMap texture flat
// property: _Color color 1 1 1 1
// property: _SpecColor color 0.5 0.5 0.5 1
// property: _Shininess float 0.3
// property: _EmissionColor color 0 0 0 0

// Metal and glazed things: bumps from a normal map, and a glint of the sun.
across vec2 vUv;
across vec3 vNormal, vWorld;

#ifdef VERTEX
void main() {
  mat4 place = toWorld();
  vWorld = (place * vec4(aPosition, 1.0)).xyz;
  vNormal = mat3(place) * aNormal;
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
// The picture's own axes on the surface, from how place and coordinates change between pixels.
vec3 bumped(vec3 normal) {
  vec3 bump = texture(_BumpMap, vUv).xyz * 2.0 - 1.0;
  vec3 right = dFdx(vWorld), up = dFdy(vWorld);
  vec2 uvRight = dFdx(vUv), uvUp = dFdy(vUv);
  vec3 tangent = right * uvUp.y - up * uvRight.y;
  vec3 side = up * uvRight.x - right * uvUp.x;
  float size = max(dot(tangent, tangent), dot(side, side));
  if (size < 1e-12)
    return normal;
  return normalize((tangent * bump.x + side * bump.y) * inversesqrt(size) + normal * bump.z);
}

void main() {
  vec3 normal = bumped(normalize(vNormal));
  vec3 middle = normalize(uSunWay.xyz + normalize(eye() - vWorld));
  float glint = pow(max(dot(normal, middle), 0.0), _Shininess * 128.0 + 1.0);
  vec3 color = texture(_MainTex, vUv).rgb * _Color.rgb * lit(normal, vWorld)
    + _SpecColor.rgb * uSunColor.rgb * glint + _EmissionColor.rgb * _EmissionColor.a;
  oColor = vec4(fogged(color, vWorld), 1.0);
}
#endif
