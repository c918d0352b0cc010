#include "scene-depth.glsl"
uniform sampler2D _BlitTexture, _BlitDepth;
uniform vec4 _FogColor; // alpha is the density at _FogEnd
uniform float _FogStart, _FogEnd;
in vec2 uv;
out vec4 result;

void main()
{
    vec4 scene = texture(_BlitTexture, uv);
    float distance = length(ViewPosition(uv, texture(_BlitDepth, uv).r));
    float amount = clamp((distance - _FogStart) / max(_FogEnd - _FogStart, 0.001), 0, 1);
    result = vec4(mix(scene.rgb, _FogColor.rgb, amount * _FogColor.a), scene.a);
}
