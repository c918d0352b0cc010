uniform sampler2D _SourceTex;
in vec2 uv;

void main()
{
    gl_FragDepth = texture(_SourceTex, uv).r;
}
