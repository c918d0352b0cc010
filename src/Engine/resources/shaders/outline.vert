#include "override.glsl"
uniform float _OutlineWidth; // in pixels
flat out vec2 shift; // in pixels
noperspective out float behind, ahead; // clip depths

// Eight copies of the figure, shifted around a circle on the screen, show as a rim around it.
// Pushing its back faces out along their normals instead would tear flat-shaded meshes apart.
void main()
{
    Shape();
    vec4 position = ToPicture(world);
    float angle = gl_InstanceID * 0.7853982;
    gl_Position = position;
    shift = vec2(cos(angle), sin(angle)) * _OutlineWidth;
    gl_Position.xy += shift * (2 * position.w) / _Viewport.zw;

    // On a figure the rim is set back by twice its width, so that no copy pokes through a slanted front face.
    // Elsewhere it is set ahead, because the ground rises towards the camera and would hide the rim below the feet.
    vec4 width = _Projection[2] * (_OutlineWidth * 2 * position.w / (_Projection[1][1] * _Viewport.w));
    vec4 back = position - 2 * width, front = position + 4 * width;
    behind = back.z / back.w;
    ahead = front.z / front.w;
}
