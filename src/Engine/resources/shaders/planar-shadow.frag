#include "engine.glsl"
#include "surface.glsl"
uniform vec4 _InstanceShadowColor;
in float height;
flat in vec3 planeDepth;
out vec4 result;

// Three steps of a 24-bit depth buffer keep a distant shadow on top of the ground.
const float depthBias = 3.0 / 16777216.0;

void main()
{
    Surface();
    if (height < 0)
        discard;
    result = _InstanceShadowColor;
    // Taken from the plane's equation, the depth is bit for bit the same for all triangles, so each pixel is darkened once.
    gl_FragDepth = dot(planeDepth, vec3(ScreenUv() * 2 - 1, 1)) * 0.5 + 0.5 - depthBias;
}
