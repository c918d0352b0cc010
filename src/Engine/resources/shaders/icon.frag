uniform sampler2D _SourceTex;
uniform float _IsGray;
in vec2 uv;
out vec4 result;

void main()
{
    result = texture(_SourceTex, uv);
    if (_IsGray > 0.5)
        result.rgb = vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114)));
}
