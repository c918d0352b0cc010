#include "engine.glsl"
uniform sampler2D _MainTex, _BlurTexture_0, _BlurTexture_1, _BlurTexture_2, _BlurTexture_3;
uniform vec4 _Color;
uniform float _Blur; // 0 is the sharpest level, 1 the softest
in vec4 color;
in vec2 uv;
out vec4 result;

// The blur textures use repeat wrapping, so the coordinates are clamped here.
vec3 Level(sampler2D level, float number)
{
    vec2 margin = 0.5 / vec2(textureSize(level, 0));
    float weight = max(0, 1 - abs(clamp(_Blur, 0, 1) * 3 - number));
    return texture(level, clamp(ScreenUv(), margin, 1 - margin)).rgb * weight;
}

void main()
{
    vec3 blurred = Level(_BlurTexture_0, 0) + Level(_BlurTexture_1, 1) + Level(_BlurTexture_2, 2) + Level(_BlurTexture_3, 3);
    result = vec4(blurred, 1) * texture(_MainTex, uv) * color * _Color;
}
