// shader: Custom/SoftParticle
// property: _MainTex texture white
// property: _Color color 1 1 1 1
// property: _Softness float 0.8
// property: _GroundFade float 0.3
// blend: alpha
// cull: off

// Smoke and dust. Round without a picture: the edge fades over _Softness of the radius, and what sinks
// into the ground fades over the last _GroundFade metres in place of ending in a hard line.
across vec2 vUv, vRound;
across vec4 vColor;
across vec3 vWorld;

#ifdef VERTEX
void main() {
  vWorld = (toWorld() * vec4(aPosition, 1.0)).xyz;
  vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
  vRound = aUv2 * 2.0 - 1.0;
  vColor = aColor * _Color;
  gl_Position = onScreen(vWorld);
}
#endif

#ifdef FRAGMENT
void main() {
  vec4 color = texture(_MainTex, vUv) * vColor;
  if (_Softness > 0.0)
    color.a *= smoothstep(0.0, 1.0, clamp((1.0 - length(vRound)) / _Softness, 0.0, 1.0));
  if (_GroundFade > 0.0)
    color.a *= clamp(vWorld.y / _GroundFade, 0.0, 1.0);
  oColor = vec4(fogged(color.rgb, vWorld), color.a);
}
#endif
