// For shaders that override a renderer's material. With the keywords BAKED and _ALPHATEST_ON in their shader file they draw it
// as it is: posed, cut out and dissolved. Keywords and values that the override lacks come from the renderer's own material.
#ifdef VERTEX
#ifdef BAKED
uniform float _CurFramIndex;
#endif
#include "shape.glsl"
#else
#ifdef BAKED
uniform float _Dissolve;
#endif
#include "surface.glsl"
#endif
