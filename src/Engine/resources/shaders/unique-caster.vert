#include "shape.glsl"
uniform vec4 _UniqueShadowBias, _LightDirections[8];
uniform int _MainLight;

void main()
{
    Shape();
    vec3 towards = _MainLight < 0 ? vec3(0) : -_LightDirections[_MainLight].xyz;
    vec3 outwards = normal / max(length(normal), 0.00001);
    float slope = 1 - clamp(dot(towards, outwards), 0, 1);
    gl_Position = ToPicture(world + towards * _UniqueShadowBias.x + outwards * (slope * _UniqueShadowBias.y));
    gl_Position.z = max(gl_Position.z, -gl_Position.w);
}
