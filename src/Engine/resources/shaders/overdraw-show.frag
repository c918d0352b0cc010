uniform sampler2D _OverDrawTex;
in vec2 uv;
out vec4 result;

// A heat map: black without a layer, then through red and yellow to white at nine layers.
void main()
{
    float layers = texture(_OverDrawTex, uv).r * 15;
    result = vec4(clamp(layers / 3 - vec3(0, 1, 2), 0, 1), 1);
}
