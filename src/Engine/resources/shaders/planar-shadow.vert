#include "shape.glsl"
uniform vec4 _InstanceLightDirection;
uniform float _InstanceHorizontalPlane;

void main()
{
    Shape();
#ifdef BAKED
    float ground = _HorizontalPlane;
#else
    float ground = _InstanceHorizontalPlane;
#endif
    // Along the light down to the ground.
    vec3 towards = _InstanceLightDirection.xyz;
    world -= towards * (max(world.y - ground, 0) / max(towards.y, 0.001));
    gl_Position = ToPicture(world);
}
