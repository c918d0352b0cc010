#include "engine.glsl"
#include "lighting.glsl"
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _MinTransparent, _CountDownTime;
in vec4 color;
in vec2 uv;
in vec3 normal, world;
out vec4 result;

void main()
{
    vec4 plain = texture(_MainTex, uv) * color * _Color;
    float passed = _CountDownTime > 0 ? clamp(_SinceShader / _CountDownTime, 0, 1) : 1;
    result = vec4(plain.rgb * Light(world, gl_FrontFacing ? normal : -normal), plain.a * mix(1, _MinTransparent, passed));
}
