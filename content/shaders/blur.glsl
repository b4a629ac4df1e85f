// shader: Hidden/Meridel/PostProcess/Blur
// property: _MainTex texture black
// property: _Radius float 0.007
// depth: off
// cull: off

// Mixes each pixel with a spiral of others. _Radius is a share of the picture's height.
across vec2 vUv;

#ifdef VERTEX
void main() {
  vUv = aUv;
  gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz);
}
#endif

#ifdef FRAGMENT
const int Samples = 10;

void main() {
  vec2 size = vec2(textureSize(_MainTex, 0));
  vec2 reach = _Radius * vec2(size.y / size.x, 1.0);
  vec3 sum = vec3(0.0);
  for (int i = 0; i < Samples; i++) {
    float angle = float(i) * 2.4, distance = sqrt((float(i) + 0.5) / float(Samples));
    sum += textureLod(_MainTex, vUv + vec2(cos(angle), sin(angle)) * distance * reach, 0.0).rgb;
  }
  oColor = vec4(sum / float(Samples), 1.0);
}
#endif
