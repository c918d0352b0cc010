#include "engine.glsl"
#include "lighting.glsl"
uniform sampler2D _MainTex;
uniform vec4 _Color, _Tiling;
uniform float _LerpValue;
in vec4 color;
in vec2 uv;
in vec3 normal, world;
out vec4 result;

// Two tilings laid over each other hide the repetition.
vec4 Ground(vec2 tilings) { return (texture(_MainTex, uv * tilings.x) + texture(_MainTex, uv * tilings.y)) / 2; }

void main()
{
    vec4 plain = color * _Color;
#ifdef _TEXTUREENABLED_ON
    plain *= mix(Ground(_Tiling.xy), Ground(_Tiling.zw), _LerpValue);
#endif
    result = vec4(plain.rgb * Light(world, normal), max(plain.a, _LeastAlpha));
}
