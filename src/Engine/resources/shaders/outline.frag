#include "engine.glsl"
#include "override.glsl"
uniform sampler2D _OutlineMask; // white where the image shows an outlined figure
uniform vec4 _OutlineColor;
noperspective in float behind, ahead;
out vec4 result;

void main()
{
    Surface();
    result = _OutlineColor;
    gl_FragDepth = (texture(_OutlineMask, ScreenUv()).r > 0.5 ? behind : ahead) * 0.5 + 0.5;
}
