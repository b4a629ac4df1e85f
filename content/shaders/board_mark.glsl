// shader: Custom/BoardMark
// property: _Color color 1 1 1 1
// property: _Stripes float 0
// blend: alpha
// cull: off

// A wash of colour on the ground that takes cards. It ends with the board, however far its quad reaches.
// _Stripes is the share by which slanting stripes are denser than the rest.
across vec3 vWorld;

#ifdef VERTEX
void main() {
  vWorld = (toWorld() * vec4(aPosition, 1.0)).xyz;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
const float HALF_LENGTH = 24.0, STRIPE = 1.6; // metres

void main() {
  float stripe = smoothstep(0.22, 0.28, abs(fract((vWorld.x + vWorld.z) / STRIPE) - 0.5));
  oColor = vec4(_Color.rgb, _Color.a * (1.0 + _Stripes * stripe) * step(abs(vWorld.z), HALF_LENGTH));
}
#endif
