#include "shape.glsl"

void main()
{
    Shape();
    gl_Position = ToPicture(world);
}
