// shader: Custom/Paper
// property: _MainTex texture white
// property: _Color color 1 1 1 1
// property: _Lift float 0
// blend: alpha
// cull: off

// Effects, shadows and marks: a picture in one colour, without light or fog. It counts as _Lift metres nearer to the
// eye than it is, so that a spark in a unit's chest is not hidden by the unit.
across vec2 vUv;
across vec4 vColor;

#ifdef VERTEX
void main() {
  vec3 world = (toWorld() * vec4(aPosition, 1.0)).xyz;
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  vColor = aColor * _Color;
  gl_Position = onScreen(world + normalize(eye() - world) * _Lift);
}
#endif

#ifdef FRAGMENT
void main() { oColor = texture(_MainTex, vUv) * vColor; }
#endif
