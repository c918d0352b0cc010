#include "engine.glsl"
uniform vec4 _DrawRect;
out vec2 uv;

void main()
{
    gl_Position = vec4(mix(_DrawRect.xy, _DrawRect.zw, aUv0) * 2 - 1, 0, 1);
    uv = aUv0;
}
