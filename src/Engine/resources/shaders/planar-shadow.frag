#include "surface.glsl"
uniform vec4 _InstanceShadowColor;
out vec4 result;

void main()
{
    Surface();
    result = _InstanceShadowColor;
    // All triangles lie in one plane. In coarse steps their depths are equal, so each pixel is darkened once.
    gl_FragDepth = floor(gl_FragCoord.z * 65536) / 65536;
}
