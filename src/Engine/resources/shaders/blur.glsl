uniform sampler2D _SourceTex;
uniform float _Scale;
in vec2 uv;
out vec4 result;

// Clamped here, because a repeating source would bleed in from its opposite edge.
vec4 Tap(vec2 at)
{
    vec2 margin = 0.5 / vec2(textureSize(_SourceTex, 0));
    return texture(_SourceTex, clamp(at, margin, 1 - margin));
}

// A nine-tap Gaussian blur along one direction.
vec4 Blur(vec2 way)
{
    vec2 step = way * _Scale / vec2(textureSize(_SourceTex, 0));
    vec4 sum = Tap(uv) * 0.2270270;
    const float weights[4] = float[](0.1945946, 0.1216216, 0.0540541, 0.0162162);
    for (int i = 0; i < 4; i++)
        sum += (Tap(uv + step * (i + 1)) + Tap(uv - step * (i + 1))) * weights[i];
    return sum;
}
