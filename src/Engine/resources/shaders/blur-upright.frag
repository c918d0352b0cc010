#include "blur.glsl"

void main()
{
    result = Blur(vec2(0, 1));
}
