#include "engine.glsl"
out vec2 uv;

void main()
{
    gl_Position = vec4(aPosition, 1);
    uv = aUv0;
}
