uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec4 color;
in vec2 uv;
out vec4 result;

void main()
{
    vec4 full = texture(_MainTex, uv) * color * _Color;
    result = vec4(vec3(dot(full.rgb, vec3(0.299, 0.587, 0.114))), full.a);
}
