// shader: Hidden/Meridel/PostProcess/HeatDistortion(Cheap)
// property: _MainTex texture black
// property: _StartPos0 vector 0 0 0 0
// property: _CurrentTime0 float 0
// property: _Amplitude0 float 0
// property: _AmplitudeDumpSpeed0 float 1
// property: _Frequency0 float 30
// property: _Speed0 float 20
// property: _ColorTint0 color 1 0 0 1
// property: _ColorTintIntensity0 float 0
// property: _ColorTintDumpScale0 float 0.03
// property: _StartPos1 vector 0 0 0 0
// property: _CurrentTime1 float 0
// property: _Amplitude1 float 0
// property: _AmplitudeDumpSpeed1 float 1
// property: _Frequency1 float 30
// property: _Speed1 float 20
// property: _ColorTint1 color 1 0 0 1
// property: _ColorTintIntensity1 float 0
// property: _ColorTintDumpScale1 float 0.03
// property: _StartPos2 vector 0 0 0 0
// property: _CurrentTime2 float 0
// property: _Amplitude2 float 0
// property: _AmplitudeDumpSpeed2 float 1
// property: _Frequency2 float 30
// property: _Speed2 float 20
// property: _ColorTint2 color 1 0 0 1
// property: _ColorTintIntensity2 float 0
// property: _ColorTintDumpScale2 float 0.03
// property: _StartPos3 vector 0 0 0 0
// property: _CurrentTime3 float 0
// property: _Amplitude3 float 0
// property: _AmplitudeDumpSpeed3 float 1
// property: _Frequency3 float 30
// property: _Speed3 float 20
// property: _ColorTint3 color 1 0 0 1
// property: _ColorTintIntensity3 float 0
// property: _ColorTintDumpScale3 float 0.03
// property: _StartPos4 vector 0 0 0 0
// property: _CurrentTime4 float 0
// property: _Amplitude4 float 0
// property: _AmplitudeDumpSpeed4 float 1
// property: _Frequency4 float 30
// property: _Speed4 float 20
// property: _ColorTint4 color 1 0 0 1
// property: _ColorTintIntensity4 float 0
// property: _ColorTintDumpScale4 float 0.03
// keyword: ASPECT_RATIO_CORRECT
// depth: off
// cull: off

// The picture ripples around up to five places. A grid covers the screen, one unit a pixel, so the waves are
// reckoned per vertex; between them they are straight.
across vec2 vUv;
across vec3 vTint;

#ifdef VERTEX
const float Reach = 0.4; // of the screen's height

// place: pixels. start: time of the scene, 0 = no source.
void ripple(vec2 pixel, vec2 screen, vec4 place, float start, float amplitude, float fade, float frequency, float speed,
    vec4 tint, float intensity, float narrow) {
  if (start <= 0.0)
    return;
#ifdef ASPECT_RATIO_CORRECT
  vec2 way = (pixel - place.xy) / screen.y;
#else
  vec2 way = (pixel - place.xy) / screen;
#endif
  float distance = length(way), age = max(uSceneTime - start, 0.0);
  float strength = exp(-fade * age) * pow(max(1.0 - distance / Reach, 0.0), 2.0);
  float wave = sin(distance * frequency - age * speed) * amplitude * 0.1 * strength;
  vUv += way / max(distance, 1e-4) * wave;
  vTint += tint.rgb * intensity * strength * exp(-distance * distance / max(narrow, 1e-4)) * 0.2;
}

void main() {
  vec2 screen = 2.0 / vec2(uProjection[0][0], uProjection[1][1]);
  vec2 pixel = aUv * screen;
  vUv = aUv;
  vTint = vec3(0.0);
  ripple(pixel, screen, _StartPos0, _CurrentTime0, _Amplitude0, _AmplitudeDumpSpeed0, _Frequency0, _Speed0,
    _ColorTint0, _ColorTintIntensity0, _ColorTintDumpScale0);
  ripple(pixel, screen, _StartPos1, _CurrentTime1, _Amplitude1, _AmplitudeDumpSpeed1, _Frequency1, _Speed1,
    _ColorTint1, _ColorTintIntensity1, _ColorTintDumpScale1);
  ripple(pixel, screen, _StartPos2, _CurrentTime2, _Amplitude2, _AmplitudeDumpSpeed2, _Frequency2, _Speed2,
    _ColorTint2, _ColorTintIntensity2, _ColorTintDumpScale2);
  ripple(pixel, screen, _StartPos3, _CurrentTime3, _Amplitude3, _AmplitudeDumpSpeed3, _Frequency3, _Speed3,
    _ColorTint3, _ColorTintIntensity3, _ColorTintDumpScale3);
  ripple(pixel, screen, _StartPos4, _CurrentTime4, _Amplitude4, _AmplitudeDumpSpeed4, _Frequency4, _Speed4,
    _ColorTint4, _ColorTintIntensity4, _ColorTintDumpScale4);
  gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz);
}
#endif

#ifdef FRAGMENT
void main() { oColor = vec4(texture(_MainTex, clamp(vUv, 0.001, 0.999)).rgb + vTint, 1.0); }
#endif
