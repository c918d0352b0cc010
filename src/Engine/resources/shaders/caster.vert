#include "caster.glsl"
uniform vec4 _ShadowBias, _LightDirection;

void main()
{
    Cast(_LightDirection.xyz, _ShadowBias);
}
