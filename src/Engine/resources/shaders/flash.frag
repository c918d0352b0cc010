uniform sampler2D _SourceTex;
uniform float _Brightness;
in vec2 uv;
out vec4 result;

void main()
{
    vec4 plain = texture(_SourceTex, uv);
    result = vec4(plain.rgb * _Brightness, plain.a);
}
