#include "engine.glsl"
out vec4 color;
out vec2 uv, world;

void main()
{
    gl_Position = Project(aPosition);
    world = ToWorld(aPosition).xy;
    color = aColor;
    uv = aUv0;
}
