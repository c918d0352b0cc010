#include "caster.glsl"
uniform vec4 _UniqueShadowBias, _LightDirections[8];
uniform int _MainLight;

void main()
{
    Cast(_MainLight < 0 ? vec3(0) : -_LightDirections[_MainLight].xyz, _UniqueShadowBias);
}
