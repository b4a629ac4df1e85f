// shader: Custom/VertexColorUnlit
// blend: alpha
// cull: off

// The colours of the vertices as they are: maps that the debug tools lay over the board.
across vec4 vColor;

#ifdef VERTEX
void main() {
  vColor = aColor;
  gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz);
}
#endif

#ifdef FRAGMENT
void main() { oColor = vColor; }
#endif
