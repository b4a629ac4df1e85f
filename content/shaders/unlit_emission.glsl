// shader: Custom/UnlitEmission
// property: _MainTex texture white
// property: _Color color 1 1 1 1
// property: _EmissionColor color 0 0 0 0

// Shines by itself: embers, magic, marks on the ground.
across vec2 vUv;
across vec4 vColor;
across vec3 vWorld;

#ifdef VERTEX
void main() {
  vWorld = (toWorld() * vec4(aPosition, 1.0)).xyz;
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  vColor = aColor;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
void main() {
  vec3 color = texture(_MainTex, vUv).rgb * _Color.rgb * vColor.rgb + _EmissionColor.rgb * _EmissionColor.a;
  oColor = vec4(fogged(color, vWorld), 1.0);
}
#endif
