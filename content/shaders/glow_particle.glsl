// shader: Custom/GlowParticle
// property: _MainTex texture white
// property: _Color color 1 1 1 1
// property: _Softness float 1
// blend: add
// cull: off

// Sparks, fire and magic: adds light to what lies behind.
across vec2 vUv, vRound;
across vec4 vColor;

#ifdef VERTEX
void main() {
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  vRound = aUv2 * 2.0 - 1.0;
  vColor = aColor * _Color;
  gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz);
}
#endif

#ifdef FRAGMENT
void main() {
  oColor = texture(_MainTex, vUv) * vColor;
  if (_Softness > 0.0) {
    float glow = clamp((1.0 - length(vRound)) / _Softness, 0.0, 1.0);
    oColor.a *= glow * glow;
  }
}
#endif
