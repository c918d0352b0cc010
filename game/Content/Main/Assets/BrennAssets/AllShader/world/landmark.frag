#include "engine.glsl"
#include "shade.glsl"
#include "daylight.glsl"
in vec4 color;
in vec3 normal, world;
out vec4 result;

void main()
{
    // Looking the shadow up a little off the surface keeps the coarse map from striping it.
    result = vec4(color.rgb * (Skylight(normal) + Sunlight(normal) * IslandShadow(world + normal * 0.3)), 1);
}
