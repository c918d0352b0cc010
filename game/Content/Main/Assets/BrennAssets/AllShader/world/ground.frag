#include "engine.glsl"
#include "shade.glsl"
#include "daylight.glsl"
#include "map.glsl"
uniform sampler2D _MainTex;
uniform vec4 _Tiling;
uniform float _LerpValue;
in vec3 world;
out vec4 result;

// A level's two tilings, for x and z, count repeats across the map.
float Detail(vec2 tiling) { return 2 * texture(_MainTex, world.xz / mapSize * tiling).r - 1; }

vec3 WaterColor(float depth)
{
    vec3 color = mix(shallowWater, vec3(0.15, 0.47, 0.76), sqrt(clamp(depth / 15, 0, 1)));
    float wave = abs(fract(depth * 0.22 + _Time * 0.12) - 0.5);
    float foam = Edge(0.5 - depth, 0.3) + Edge(0.05 - wave, 0.05) * clamp(1 - depth / 7, 0, 1) * 0.45;
    return mix(color, vec3(1), min(foam, 0.85));
}

void main()
{
    float detail = 0;
#ifdef _TEXTUREENABLED_ON
    detail = mix(Detail(_Tiling.xy), Detail(_Tiling.zw), _LerpValue);
#endif
    vec3 map = MapAt(world.xz);
    map.xy += detail * vec2(0.5, 0.3);
    vec3 color = GroundColor(map, WaterColor(-map.x)) * (1 + detail * 0.07);
    const vec3 up = vec3(0, 1, 0);
    result = vec4(color * (Skylight(up) + Sunlight(up) * min(IslandShadow(world), HeroShadow(world))), 1);
}
