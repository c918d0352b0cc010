uniform sampler2D _MainTex;
uniform vec4 _TintColor, _ClipRect;
uniform float _MinX, _MinY, _MaxX, _MaxY;
in vec4 color;
in vec2 uv, world;
out vec4 result;

void main()
{
    vec2 low = max(_ClipRect.xy, vec2(_MinX, _MinY)), high = min(_ClipRect.zw, vec2(_MaxX, _MaxY));
    if (any(lessThan(world, low)) || any(greaterThan(world, high)))
        discard;
    result = texture(_MainTex, uv) * color * _TintColor;
}
