// shader: Hidden/Meridel/PostProcess/ColorCorrection
// property: _MainTex texture black
// property: _Saturation float 1
// property: _Contrast float 1
// property: _Shade color 1 1 1 1
// property: _Light color 1 1 1 1
// depth: off
// cull: off

// Changes the colours of the whole picture: dark ones are tinted with _Shade, bright ones with _Light. With all at 1 it
// stays as it is.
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
  float bright = dot(color, vec3(0.299, 0.587, 0.114));
  color = (mix(vec3(bright), color, _Saturation) - 0.5) * _Contrast + 0.5;
  oColor = vec4(color * mix(_Shade.rgb, _Light.rgb, smoothstep(0.0, 1.0, bright)), 1.0);
}
#endif
