#include "engine.glsl"
out vec4 color;
out vec2 uv;
out vec3 normal, world;

void main()
{
    gl_Position = Project(aPosition);
    world = ToWorld(aPosition);
    normal = TurnToWorld(aNormal);
    color = aColor;
    uv = aUv0;
}
