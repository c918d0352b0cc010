#include "blur.glsl"

void main()
{
    result = Blur(vec2(1, 0));
}
