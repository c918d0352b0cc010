#include "shape.glsl"
uniform vec4 _ShadowBias, _LightDirection;

void main()
{
    Shape();
    vec3 outwards = normal / max(length(normal), 0.00001);
    float slope = 1 - clamp(dot(_LightDirection.xyz, outwards), 0, 1);
    gl_Position = ToPicture(world + _LightDirection.xyz * _ShadowBias.x + outwards * (slope * _ShadowBias.y));
    // Clamp to the light's near plane, so that casters in front of it still cast shadows.
    gl_Position.z = max(gl_Position.z, -gl_Position.w);
}
