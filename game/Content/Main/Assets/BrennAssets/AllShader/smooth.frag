// Smooths the steps of slanted edges: it finds out how far each step reaches, and blends the pixels along it with those on the other side.
uniform sampler2D _BlitTexture;
in vec2 uv;
out vec4 result;

const int reach = 10;
const float minContrast = 0.04, minShare = 0.1, maxSpeckBlend = 0.6;

vec4 At(ivec2 texel) { return texelFetch(_BlitTexture, clamp(texel, ivec2(0), textureSize(_BlitTexture, 0) - 1), 0); }

float Luma(ivec2 texel) { return dot(At(texel).rgb, vec3(0.299, 0.587, 0.114)); }

// The number of texels to the end of the step, and the change of brightness there.
vec2 End(ivec2 here, ivec2 along, ivec2 across, float middle, float limit)
{
    float change = 0;
    for (int i = 1; i <= reach; i++)
    {
        change = (Luma(here + along * i) + Luma(here + along * i + across)) / 2 - middle;
        if (abs(change) >= limit)
            return vec2(i, change);
    }

    return vec2(reach, change);
}

void main()
{
    ivec2 here = ivec2(uv * vec2(textureSize(_BlitTexture, 0)));
    result = At(here);
    float own = Luma(here), up = Luma(here + ivec2(0, 1)), down = Luma(here - ivec2(0, 1)), right = Luma(here + ivec2(1, 0)), left = Luma(here - ivec2(1, 0));
    float high = max(own, max(max(up, down), max(left, right))), contrast = high - min(own, min(min(up, down), min(left, right)));
    if (contrast < max(minContrast, high * minShare))
        return;

    float upRight = Luma(here + ivec2(1, 1)), upLeft = Luma(here + ivec2(-1, 1)), downRight = Luma(here + ivec2(1, -1)), downLeft = Luma(here - ivec2(1, 1));
    float level = abs(upLeft + downLeft - 2 * left) + 2 * abs(up + down - 2 * own) + abs(upRight + downRight - 2 * right);
    float upright = abs(upLeft + upRight - 2 * up) + 2 * abs(left + right - 2 * own) + abs(downLeft + downRight - 2 * down);
    bool isLevel = level >= upright;
    float before = isLevel ? down : left, after = isLevel ? up : right;
    bool isAfter = abs(after - own) >= abs(before - own);
    ivec2 along = isLevel ? ivec2(1, 0) : ivec2(0, 1), across = (isLevel ? ivec2(0, 1) : ivec2(1, 0)) * (isAfter ? 1 : -1);
    float other = isAfter ? after : before, middle = (own + other) / 2, limit = abs(other - own) / 4;

    vec2 forth = End(here, along, across, middle, limit), back = End(here, -along, across, middle, limit);
    vec2 nearest = forth.x < back.x ? forth : back;
    // Only on the side that the step cuts into.
    float blend = (nearest.y < 0) != (own < middle) ? 0.5 - nearest.x / (forth.x + back.x) : 0;
    // Details of a single pixel have no length along which to blend.
    float around = (2 * (up + down + left + right) + upRight + upLeft + downRight + downLeft) / 12;
    float speck = smoothstep(0, 1, clamp(abs(around - own) / contrast, 0, 1));
    result = mix(result, At(here + across), max(blend, speck * speck * maxSpeckBlend));
}
