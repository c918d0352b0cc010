#include "override.glsl"
out vec4 result;

void main()
{
    Surface();
    result = vec4(1);
}
