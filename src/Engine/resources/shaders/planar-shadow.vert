#include "shape.glsl"
uniform vec4 _InstanceLightDirection;
uniform float _InstanceHorizontalPlane;

void main()
{
    Shape();
#ifdef BAKED
    // The baked player passes its height minus 5 mm; the shadow has to lie above the ground to be seen.
    float ground = _HorizontalPlane + 0.015;
#else
    float ground = _InstanceHorizontalPlane;
#endif
    // Along the light down to the ground.
    vec3 towards = _InstanceLightDirection.xyz;
    world -= towards * (max(world.y - ground, 0) / max(towards.y, 0.001));
    gl_Position = ToPicture(world);
}
