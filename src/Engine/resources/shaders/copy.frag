uniform sampler2D _SourceTex;
in vec2 uv;
out vec4 result;

void main()
{
    result = texture(_SourceTex, uv);
}
