uniform sampler2D _SourceTex, _SecondTex;
in vec2 uv;

void main()
{
    gl_FragDepth = min(texture(_SourceTex, uv).r, texture(_SecondTex, uv).r);
}
