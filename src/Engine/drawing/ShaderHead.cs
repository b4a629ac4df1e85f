namespace Engine;

/// <summary>What every shader begins with, and the one that replaces those that do not compile.</summary>
internal static class ShaderHead
{
    public const int MaxBones = 64;
    public const int Lamps = 4;

    public const string Text = """
        uniform mat4 uModel, uView, uProjection;
        uniform mat4 uBones[64];
        uniform vec4 uSceneTime;
        #define uSceneTime uSceneTime.x

        uniform vec4 uAmbient;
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

        // Ambient light, the sun and the nearest lamps on a plain surface.
        vec3 lit(vec3 normal, vec3 world) {
          vec3 sum = uAmbient.rgb + uSunColor.rgb * max(dot(normal, uSunWay.xyz), 0.0);
          for (int i = 0; i < 4; i++) {
            vec3 way = uLampPlace[i].xyz - world;
            float far = dot(way, way) / max(uLampPlace[i].w * uLampPlace[i].w, 1e-6);
            float near = max(1.0 - far, 0.0);
            sum += uLampColor[i].rgb * near * near * max(dot(normal, normalize(way + 1e-6)), 0.0);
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
}
