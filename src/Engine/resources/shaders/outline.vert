#include "override.glsl"
uniform float _OutlineWidth; // in pixels

// Eight copies of the back faces, shifted around a circle on the screen, show as a rim around the front faces.
// Pushing them out along their normals instead would tear flat-shaded meshes apart.
void main()
{
    Shape();
    vec4 position = ToPicture(world);
    float angle = gl_InstanceID * 0.7853982;
    gl_Position = position;
    gl_Position.xy += vec2(cos(angle), sin(angle)) * (2 * _OutlineWidth * position.w) / _Viewport.zw;

    // Set back by twice the width, so that no copy pokes through a slanted front face.
    float pixel = 2 * position.w / (_Projection[1][1] * _Viewport.w);
    vec4 behind = position - _Projection[2] * (2 * _OutlineWidth * pixel);
    gl_Position.z = behind.z / behind.w * position.w;
}
