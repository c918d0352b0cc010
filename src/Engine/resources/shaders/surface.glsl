// The surface colour shared by all passes of "Stage/Lit".
#include "engine.glsl"
uniform sampler2D _MainTex;
uniform vec4 _Color, _FlagColor, _DissolveColor;
uniform float _Cutoff, _FlagWeight;
#ifndef BAKED
uniform float _Dissolve;
#endif
in vec4 color;
in vec2 uv;
in vec3 normal, world;

float Noise(vec2 point)
{
    vec2 cell = floor(point), part = smoothstep(0, 1, fract(point));
    vec4 corners = fract(sin(vec4(0, 1, 57, 58) + dot(cell, vec2(1, 57))) * 43758.5453);
    return mix(mix(corners.x, corners.y, part.x), mix(corners.z, corners.w, part.x), part.y);
}

// Returns the unlit colour. Discards cut-out and dissolved fragments, and tints the edge of the dissolve.
vec4 Surface()
{
    vec4 plain = texture(_MainTex, uv) * color * _Color;
#ifdef _ALPHATEST_ON
    // A cutout that blends keeps its shape while it fades.
    if (plain.a < _Cutoff * (_LeastAlpha > 0 ? 1 : _Color.a))
        discard;
#endif
    if (_Dissolve > 0)
    {
        float left = Noise(uv * 24) - _Dissolve;
        if (left < 0 || _Dissolve >= 1)
            discard;
        plain.rgb = mix(_DissolveColor.rgb, plain.rgb, smoothstep(0, 0.1, left));
    }
    return vec4(mix(plain.rgb, _FlagColor.rgb, _FlagColor.a * _FlagWeight), plain.a);
}
