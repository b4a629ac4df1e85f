// shader: Hidden/Meridel/GpuPerfDetect
// property: _Color color 1 1 1 1
// depth: off
// cull: off

// Fills the target, to see how fast that goes.
#ifdef VERTEX
void main() { gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz); }
#endif

#ifdef FRAGMENT
void main() { oColor = _Color; }
#endif
