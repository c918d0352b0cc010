#include "engine.glsl"
#include "lighting.glsl"
#include "surface.glsl"
out vec4 result;

void main()
{
    vec4 plain = Surface();
    result = vec4(plain.rgb * Light(world, gl_FrontFacing ? normal : -normal), max(plain.a, _LeastAlpha));
}
