#include "shape.glsl"
uniform vec4 _InstanceLightDirection;
uniform float _InstanceHorizontalPlane;
out float height; // of the unflattened surface above the plane
flat out vec3 planeDepth; // the plane's clip depth at (x, y) is dot(planeDepth, vec3(x, y, 1))

void main()
{
    Shape();
#ifdef BAKED
    // Baked models report a plane 0.005 below their feet; the shadow lies 0.01 above the ground, like the default plane.
    float ground = _HorizontalPlane + 0.015;
#else
    float ground = _InstanceHorizontalPlane;
#endif
    // Project the vertex along the light direction onto the ground plane.
    vec3 towards = _InstanceLightDirection.xyz;
    height = world.y - ground;
    world -= vec3(towards.x, 0, towards.z) * (height / max(towards.y, 0.001));
    world.y = ground;
    gl_Position = ToPicture(world);

    vec4 plane = vec4(_View[1].xyz, _CameraPosition.y - ground) * inverse(_Projection);
    planeDepth = -plane.xyw / plane.z;
}
