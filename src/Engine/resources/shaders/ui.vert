#include "engine.glsl"
out vec4 color;
out vec2 uv;

void main()
{
    gl_Position = Project(aPosition);
    color = aColor;
    uv = aUv0;
}
