#include "engine.glsl"
#include "daylight.glsl"
out vec4 color;
out vec2 ground;

void main()
{
    vec3 world = ToWorld(aPosition), normal = normalize(TurnToWorld(aNormal));
    float variation = fract(dot(_Place[3].xz, vec2(3.71, 5.37))) - 0.5;
    color = vec4(aColor.rgb * (1 + variation * vec3(0.2, 0.14, 0.06)) * (Skylight(normal) + Sunlight(normal)), aColor.a);
    ground = world.xz;
    // Alpha 0 marks the ornament's shadow, which comes and goes with the real ones.
    if (aColor.a == 0)
    {
        color.rgb = Skylight(normal) + Sunlight(normal) * 0.15;
#ifndef _MAIN_LIGHT_SHADOWS
        world = _Place[3].xyz;
#endif
    }
    gl_Position = ToPicture(world);
}
