#include "engine.glsl"
#include "override.glsl"
uniform sampler2D _OutlineMask; // white where the image shows an outlined figure
uniform vec4 _OutlineColor;
flat in vec2 shift;
noperspective in float behind, ahead;
out vec4 result;

void main()
{
    Surface();
    // The depth that the surface has here without the shift: the slanted inside of a cape must not be covered by its own copies.
    float unshifted = behind + dot(vec2(dFdx(behind), dFdy(behind)), shift);
    bool isFigure = texture(_OutlineMask, ScreenUv()).r > 0.5;
    // Front faces only add the rim of what has no back faces, such as the outside of a cape.
    if (gl_FrontFacing && isFigure)
        discard;
    result = _OutlineColor;
    gl_FragDepth = (isFigure ? max(behind, unshifted) : gl_FrontFacing ? behind : ahead) * 0.5 + 0.5;
}
