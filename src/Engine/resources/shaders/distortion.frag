// Heat haze: shows a copy of the scene through moving waves, and fades out where the surface comes close to what is behind it.
#include "engine.glsl"
#include "scene-depth.glsl"
uniform sampler2D _MainTex, _LumekGrabTex, _CameraOpaqueTexture;
uniform vec4 _TintColor;
uniform float _Strength, _Waves, _Speed, _SoftDistance;
in vec4 color;
in vec2 uv;
out vec4 result;

void main()
{
    vec2 screen = ScreenUv();
    float gap = ViewPosition(screen, gl_FragCoord.z).z - ViewPosition(screen, SceneDepth(screen)).z;
    vec4 tint = texture(_MainTex, uv) * color * _TintColor;
    tint.a *= clamp(gap / max(_SoftDistance, 0.0001), 0, 1);
    vec2 shifted = screen + sin(uv.yx * _Waves * 6.2831853 + _Time * _Speed) * _Strength * tint.a;
#ifdef _LUMEK_GRAB_ON
    result = texture(_LumekGrabTex, shifted) * tint;
#else
    result = texture(_CameraOpaqueTexture, shifted) * tint;
#endif
}
