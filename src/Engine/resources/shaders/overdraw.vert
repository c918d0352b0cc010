#include "override.glsl"

void main()
{
    Shape();
    gl_Position = ToPicture(world);
}
