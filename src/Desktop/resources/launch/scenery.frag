// A castle above misty hills at nightfall, for any aspect ratio. Lengths are in units of the image height; x is 0 at the centre.
in vec2 uv;
out vec4 result;

float pixel;

float Random(vec2 cell)
{
    vec3 p = fract(vec3(cell.xyx) * 0.1031);
    p += dot(p, p.yzx + 33.33);
    return fract((p.x + p.y) * p.z);
}

float Noise(vec2 p)
{
    vec2 cell = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(Random(cell), Random(cell + vec2(1, 0)), f.x), mix(Random(cell + vec2(0, 1)), Random(cell + vec2(1, 1)), f.x), f.y);
}

float Cloudy(vec2 p)
{
    float sum = 0.0, share = 0.5;
    for (int i = 0; i < 5; i++)
    {
        sum += share * Noise(p);
        p = mat2(1.6, 1.2, -1.2, 1.6) * p;
        share *= 0.5;
    }
    return sum;
}

// Anti-aliased pixel coverage for a signed distance to a shape's edge.
float Inside(float distance) { return clamp(0.5 - distance / pixel, 0.0, 1.0); }

float Ridge(float x, float seed, float steepness)
{
    float height = 0.0, share = 0.5, at = x * steepness + seed;
    for (int i = 0; i < 6; i++)
    {
        height += share * (1.0 - abs(2.0 * Noise(vec2(at, seed)) - 1.0));
        at = at * 2.1 + 17.3;
        share *= 0.47;
    }
    return height;
}

vec3 Sky(vec2 p)
{
    vec3 low = vec3(0.98, 0.66, 0.45), middle = vec3(0.55, 0.30, 0.47), high = vec3(0.07, 0.08, 0.20);
    float y = p.y - 0.34;
    vec3 color = mix(low, middle, smoothstep(0.0, 0.24, y));
    color = mix(color, high, smoothstep(0.12, 0.62, y));

    vec2 cell = floor(p * 90.0), place = fract(p * 90.0) - 0.5;
    float chance = Random(cell);
    float star = smoothstep(0.22, 0.0, length(place - 0.5 * (vec2(Random(cell + 3.1), Random(cell + 7.7)) - 0.5)));
    color += vec3(1.0, 0.93, 0.85) * star * step(0.94, chance) * (0.3 + 0.7 * Random(cell + 1.3)) * smoothstep(0.55, 0.95, p.y);

    vec2 moon = p - vec2(-0.12, 0.68);
    float away = length(moon);
    float spots = 0.86 + 0.14 * Cloudy(moon * 22.0 + 5.0);
    color += vec3(1.0, 0.78, 0.58) * (0.28 * exp(-away * 7.0) + 0.10 * exp(-away * 2.2));
    color = mix(color, vec3(1.0, 0.94, 0.84) * spots, Inside(away - 0.085));

    float cloud = Cloudy(vec2(p.x * 1.7 + 3.0, p.y * 6.5));
    float veil = smoothstep(0.52, 0.78, cloud) * smoothstep(0.40, 0.52, p.y) * smoothstep(0.98, 0.62, p.y);
    return mix(color, mix(vec3(0.95, 0.58, 0.48), vec3(0.32, 0.22, 0.40), smoothstep(0.42, 0.80, p.y)), veil * 0.65);
}

// A wall or tower from the ground up, with a pointed roof or, without one, battlements.
float Tower(vec2 p, float x, float width, float height, float roof)
{
    vec2 q = vec2(abs(p.x - x), p.y);
    float wall = max(q.x - width, q.y - height);
    if (roof == 0.0)
    {
        const float gap = 0.0085;
        float tooth = (abs(fract((p.x - x) / gap) - 0.5) - 0.28) * gap;
        return min(wall, max(max(tooth, q.x - width - 0.002), abs(q.y - height) - 0.007));
    }
    float eaves = width * 1.35, slope = roof / eaves;
    float cone = max((q.x * slope + q.y - height - roof) / length(vec2(slope, 1.0)), height - 0.003 - q.y);
    float flag = max(q.x - 0.0011, abs(q.y - height - roof - 0.008) - 0.012);
    return min(min(wall, cone), flag);
}

float Castle(vec2 p)
{
    float shape = Tower(p, 0.000, 0.022, 0.205, 0.075);
    shape = min(shape, Tower(p, -0.052, 0.015, 0.150, 0.055));
    shape = min(shape, Tower(p, 0.047, 0.017, 0.165, 0.060));
    shape = min(shape, Tower(p, 0.024, 0.010, 0.185, 0.045));
    shape = min(shape, Tower(p, -0.098, 0.0145, 0.092, 0.0));
    shape = min(shape, Tower(p, 0.096, 0.014, 0.108, 0.048));
    shape = min(shape, Tower(p, 0.000, 0.075, 0.098, 0.0));
    shape = min(shape, Tower(p, 0.000, 0.135, 0.048, 0.0));
    return min(shape, Tower(p, 0.136, 0.013, 0.070, 0.0));
}

// Lit windows, placed only where a whole window fits inside the wall.
float Windows(vec2 p)
{
    const vec2 size = vec2(0.0125, 0.0210);
    vec2 cell = floor(p / size), place = abs(fract(p / size) - 0.5);
    float there = step(0.62, Random(cell + 40.0)) * step(0.018, p.y) * step(Castle((cell + 0.5) * size), -0.0045);
    return there * smoothstep(0.16, 0.10, place.x) * smoothstep(0.20, 0.13, place.y);
}

void Layer(inout vec3 color, vec2 p, float top, vec3 far, vec3 near, float mist)
{
    float below = p.y - top;
    vec3 ground = mix(far, near, smoothstep(0.0, 0.16, -below));
    color = mix(color, ground, Inside(below));
    color = mix(color, far, mist * exp(-abs(below + 0.02) * 26.0) * (0.4 + Cloudy(vec2(p.x * 4.0 + top * 9.0, p.y * 14.0))));
}

float Firs(vec2 p, float top, float size, float seed)
{
    float nearest = 1.0;
    for (int row = 0; row < 2; row++)
    {
        float width = size * 0.42, at = p.x / width + float(row) * 0.5 + seed;
        float tree = floor(at), x = (fract(at) - 0.5) * width;
        float height = size * (0.65 + 0.7 * Random(vec2(tree, seed + float(row))));
        float y = p.y - top;
        float jagged = 0.55 + 0.45 * fract(-y / height * 6.0);
        nearest = min(nearest, max(abs(x) - (1.0 - y / height) * width * 0.62 * jagged, y - height));
    }
    return min(nearest, p.y - top);
}

void main()
{
    vec2 perPixel = vec2(dFdx(uv.x), dFdy(uv.y));
    pixel = abs(perPixel.y);
    vec2 p = vec2((uv.x - 0.5) * abs(perPixel.y / perPixel.x), uv.y);

    vec3 color = Sky(p);
    Layer(color, p, 0.36 + 0.20 * Ridge(p.x, 3.0, 1.5), vec3(0.72, 0.45, 0.50), vec3(0.62, 0.38, 0.47), 0.5);
    Layer(color, p, 0.30 + 0.17 * Ridge(p.x, 11.0, 1.9), vec3(0.50, 0.31, 0.44), vec3(0.38, 0.24, 0.39), 0.6);

    float hill = 0.335 + 0.075 * exp(-p.x * p.x * 22.0) + 0.012 * Ridge(p.x, 21.0, 5.0) - 0.10 * smoothstep(0.15, 0.9, abs(p.x));
    color = mix(color, vec3(0.15, 0.11, 0.22), Inside(Firs(p, hill - 0.008, 0.024, 5.0)));
    vec2 home = vec2(p.x, p.y - 0.395);
    float walls = Inside(Castle(home));
    color = mix(color, vec3(0.13, 0.10, 0.21) + vec3(0.10, 0.05, 0.05) * smoothstep(0.0, 0.2, home.y), walls);
    color += vec3(1.0, 0.66, 0.28) * Windows(home);
    Layer(color, p, hill, vec3(0.22, 0.15, 0.28), vec3(0.11, 0.09, 0.19), 0.25);

    float shore = 0.185 + 0.03 * Ridge(p.x, 31.0, 2.0) + 0.10 * smoothstep(0.2, 1.1, abs(p.x));
    Layer(color, p, shore, vec3(0.10, 0.08, 0.17), vec3(0.05, 0.05, 0.11), 0.2);
    color = mix(color, vec3(0.055, 0.05, 0.115), Inside(Firs(p, shore - 0.02, 0.075, 9.0)));

    float edges = length((uv - 0.5) * vec2(1.0, 0.9));
    color *= 1.0 - 0.55 * smoothstep(0.45, 0.85, edges);
    result = vec4(color + (Random(uv * 4096.0) - 0.5) / 255.0, 1);
}
