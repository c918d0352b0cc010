#include "map.glsl"
in vec4 color;
in vec2 ground;
out vec4 result;

void main()
{
    result = vec4(color.rgb, 1);
    // A shadow is an opaque patch of shaded ground, so that overlapping shadows don't add up.
    if (color.a < 0.5)
        result.rgb *= GroundColor(MapAt(ground), shallowWater);
}
