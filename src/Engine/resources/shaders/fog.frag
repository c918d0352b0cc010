#include "scene-depth.glsl"
uniform sampler2D _BlitTexture;
uniform vec4 _FogColor; // alpha is the density at _FogEnd
uniform float _FogStart, _FogEnd, _FogGround;
in vec2 uv;
out vec4 result;

// Where the depth copy has nothing, or there is none, the view ray ends on a level ground at the height _FogGround.
float Distance()
{
    float depth = SceneDepth(uv);
    if (depth < 1)
        return length(ViewPosition(uv, depth));
    vec3 near = ViewPosition(uv, 0), direction = normalize(ViewPosition(uv, 0.5) - near);
    float above = (_ViewToWorld * vec4(near, 1)).y - _FogGround, descent = -(mat3(_ViewToWorld) * direction).y;
    return above * descent > 0 ? length(near + direction * (above / descent)) : _FogEnd;
}

void main()
{
    vec4 scene = texture(_BlitTexture, uv);
    float amount = clamp((Distance() - _FogStart) / max(_FogEnd - _FogStart, 0.001), 0, 1);
    result = vec4(mix(scene.rgb, _FogColor.rgb, amount * _FogColor.a), scene.a);
}
