// Uniforms, attributes and helpers for all shaders. The engine also declares the properties that the .shader file lists as "perInstance".
uniform mat4 _View, _Projection;
uniform vec3 _CameraPosition;
uniform float _Time; // game time in seconds
uniform float _SinceShader; // seconds since this shader was assigned to the material
uniform vec4 _Clip;
uniform vec4 _Viewport; // x, y, width and height in pixels
uniform float _LeastAlpha; // 1 unless the pass blends: a texture's alpha must not leave holes in a camera's picture

#ifdef FRAGMENT
// The fragment's position in the viewport, from (0, 0) at the bottom left to (1, 1).
vec2 ScreenUv() { return (gl_FragCoord.xy - _Viewport.xy) / _Viewport.zw; }
#endif

#ifdef VERTEX
in vec3 aPosition, aNormal;
in vec4 aTangent, aColor, aBones, aWeights;
in vec2 aUv0, aUv1, aUv2, aUv3;
out float gl_ClipDistance[4];

#ifdef INSTANCED
in mat4 aPlace;
in vec4 aInstance0, aInstance1;
flat out vec4 vInstance0, vInstance1;
#define _Place aPlace
#else
uniform mat4 _Place;
#define aPlace _Place
#endif

#ifdef SKINNED
layout(std140) uniform Bones { mat4 _Bones[256]; };
mat4 FromMesh()
{
    return _Bones[int(aBones.x)] * aWeights.x + _Bones[int(aBones.y)] * aWeights.y + _Bones[int(aBones.z)] * aWeights.z + _Bones[int(aBones.w)] * aWeights.w;
}
#else
mat4 FromMesh() { return _Place; }
#endif

// Transforms a point from mesh space to world space.
vec3 ToWorld(vec3 point) { return (FromMesh() * vec4(point, 1)).xyz; }

// Transforms a normal from mesh space to world space and normalizes it. The missing normals of a mesh without any stay zero.
vec3 TurnToWorld(vec3 normal)
{
    // The cofactor matrix keeps normals perpendicular to a surface that is scaled unevenly. A mirrored one also turns them inside out.
    mat3 m = mat3(FromMesh());
    vec3 x = cross(m[1], m[2]);
    vec3 turned = mat3(x, cross(m[2], m[0]), cross(m[0], m[1])) * normal * (dot(m[0], x) < 0 ? -1 : 1);
    return turned / max(length(turned), 1e-20);
}

// Transforms a point from world space to clip space, and passes the instance data on to the fragment stage.
vec4 ToPicture(vec3 world)
{
#ifdef INSTANCED
    vInstance0 = aInstance0;
    vInstance1 = aInstance1;
#endif
    return _Projection * (_View * vec4(world, 1));
}

// Sets the clip distances of a mesh-space point against the clip rectangle.
void Cut(vec3 point)
{
    gl_ClipDistance[0] = point.x - _Clip.x;
    gl_ClipDistance[1] = point.y - _Clip.y;
    gl_ClipDistance[2] = _Clip.z - point.x;
    gl_ClipDistance[3] = _Clip.w - point.y;
}

// Transforms a point from mesh space to clip space and applies the clip rectangle.
vec4 Project(vec3 point)
{
    Cut(point);
    return ToPicture(ToWorld(point));
}
#endif
