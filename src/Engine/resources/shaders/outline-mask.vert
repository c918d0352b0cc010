#include "override.glsl"

void main()
{
    Shape();
    gl_Position = ToPicture(world);
    // Slightly ahead, because the figure's own shader may round its depth differently.
    gl_Position.z -= 0.00002 * gl_Position.w;
}
