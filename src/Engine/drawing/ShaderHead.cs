namespace Engine;

/// <summary>What every shader begins with, and those that must be there without any file.</summary>
internal static class ShaderHead
{
    public const int MaxBones = 64;
    public const int Lamps = 4;

    public const string Text = """
        uniform mat4 uModel, uView, uProjection;
        uniform mat4 uBones[64];
        uniform vec4 uSceneTime;
        #define uSceneTime uSceneTime.x

        uniform vec4 uAmbient;      // w: how many lamps shine here
        uniform vec4 uSunWay;       // towards the light
        uniform vec4 uSunColor;
        uniform vec4 uLampPlace[4]; // w: range
        uniform vec4 uLampColor[4];
        uniform vec4 uFogColor;
        uniform vec4 uFog;          // mode, density, start, end
        uniform sampler2D uLightMap;
        uniform vec4 uLightMap_Area;

        #ifdef VERTEX
        #define across out
        layout(location = 0) in vec3 aPosition;
        layout(location = 1) in vec3 aNormal;
        layout(location = 2) in vec2 aUv;
        layout(location = 3) in vec2 aUv2;
        layout(location = 4) in vec4 aColor;
        layout(location = 5) in vec4 aBones;
        layout(location = 6) in vec4 aWeights;

        // From the mesh into the world, through the bones if it has any.
        mat4 toWorld() {
        #if BONES == 0
          return uModel;
        #elif BONES == 1
          return uBones[int(aBones.x)];
        #else
          return uBones[int(aBones.x)] * aWeights.x + uBones[int(aBones.y)] * aWeights.y
            + uBones[int(aBones.z)] * aWeights.z + uBones[int(aBones.w)] * aWeights.w;
        #endif
        }

        vec4 onScreen(vec3 world) { return uProjection * (uView * vec4(world, 1.0)); }
        #endif

        #ifdef FRAGMENT
        #define across in
        layout(location = 0) out vec4 oColor;
        #endif

        vec3 eye() { return -transpose(mat3(uView)) * uView[3].xyz; }

        // Ambient light and the sun on a plain surface.
        vec3 sunlit(vec3 normal) { return uAmbient.rgb + uSunColor.rgb * max(dot(normal, uSunWay.xyz), 0.0); }

        // The same with the nearest lamps.
        vec3 lit(vec3 normal, vec3 world) {
          vec3 sum = sunlit(normal);
          for (int i = 0; i < int(uAmbient.w); i++) {
            vec3 way = uLampPlace[i].xyz - world;
            float near = max(1.0 - dot(way, way) / (uLampPlace[i].w * uLampPlace[i].w), 0.0);
            sum += uLampColor[i].rgb * near * near * max(dot(normal, normalize(way)), 0.0);
          }
          return sum;
        }

        vec3 fogged(vec3 color, vec3 world) {
          float depth = abs((uView * vec4(world, 1.0)).z);
          float clear = 1.0;
          if (uFog.x == 1.0)
            clear = (uFog.w - depth) / max(uFog.w - uFog.z, 1e-6);
          else if (uFog.x == 2.0)
            clear = exp(-uFog.y * depth);
          else if (uFog.x == 3.0)
            clear = exp(-uFog.y * uFog.y * depth * depth);
          return mix(uFogColor.rgb, color, clamp(clear, 0.0, 1.0));
        }

        // White where there is none, so that it can always be multiplied.
        vec3 lightMap(vec2 uv2) { return texture(uLightMap, uv2 * uLightMap_Area.xy + uLightMap_Area.zw).rgb; }

        """;

    public const string Grey = """
        // shader: Grey
        // cull: off
        #ifdef VERTEX
        void main() { gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz); }
        #endif
        #ifdef FRAGMENT
        void main() { oColor = vec4(0.5, 0.5, 0.5, 1.0); }
        #endif
        """;

    public const string Interface = """
        // shader: Interface
        // property: _MainTex texture white
        // property: _MaskTex texture white
        // property: _MaskArea vector 0 0 1 1
        // keyword: MASKED
        // blend: alpha
        // depth: off
        // cull: off
        across vec2 vUv, vMaskUv;
        across vec4 vColor;

        #ifdef VERTEX
        void main() {
          vUv = aUv * _MainTex_Area.xy + _MainTex_Area.zw;
          vMaskUv = aUv2;
          vColor = aColor;
          gl_Position = onScreen((toWorld() * vec4(aPosition, 1.0)).xyz);
        }
        #endif

        #ifdef FRAGMENT
        void main() {
          // Textures repeat; a picture must not take colour from its opposite edge.
          vec2 edge = 0.5 / vec2(textureSize(_MainTex, 0));
          oColor = vColor * texture(_MainTex, clamp(vUv, edge, 1.0 - edge));
        #ifdef MASKED
          vec2 inside = step(_MaskArea.xy, vMaskUv) * step(vMaskUv, _MaskArea.zw);
          oColor.a *= inside.x * inside.y * texture(_MaskTex, vMaskUv).a;
        #endif
        }
        #endif
        """;
}
