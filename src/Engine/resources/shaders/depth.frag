#include "surface.glsl"

void main()
{
    Surface();
}
