#include "override.glsl"
uniform vec4 _OutlineColor;
out vec4 result;

void main()
{
    Surface();
    result = _OutlineColor;
}
