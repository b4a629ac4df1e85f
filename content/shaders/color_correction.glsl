// shader: Hidden/Meridel/PostProcess/ColorCorrection
// property: _MainTex texture black
// property: _Saturation float 1
// property: _Contrast float 1
// depth: off
// cull: off

// Changes the colours of the whole picture; at 1 and 1 it stays as it is.
across vec2 vUv;

#ifdef VERTEX
void main() {
  vUv = aUv;
  gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz);
}
#endif

#ifdef FRAGMENT
void main() {
  vec3 color = textureLod(_MainTex, vUv, 0.0).rgb;
  color = mix(vec3(dot(color, vec3(0.299, 0.587, 0.114))), color, _Saturation);
  oColor = vec4((color - 0.5) * _Contrast + 0.5, 1.0);
}
#endif
