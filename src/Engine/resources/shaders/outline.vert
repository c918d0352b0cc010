#include "override.glsl"
uniform float _OutlineWidth; // in pixels

// The back faces are pushed outwards on the screen, and show as a rim around the front faces.
void main()
{
    Shape();
    gl_Position = ToPicture(world);
    vec4 along = _Projection * vec4(mat3(_View) * normal, 0);
    vec2 outwards = (along.xy * gl_Position.w - gl_Position.xy * along.w) * _Viewport.zw;
    gl_Position.xy += outwards / max(length(outwards), 0.00001) * (2 * _OutlineWidth * gl_Position.w) / _Viewport.zw;
}
