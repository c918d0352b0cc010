// What every shader may use.
uniform mat4 _Place, _View, _Projection;
uniform vec3 _CameraPosition;
uniform float _Time;
uniform vec4 _Clip;

#ifdef VERTEX
in vec3 aPosition, aNormal;
in vec4 aTangent, aColor, aBones, aWeights;
in vec2 aUv0, aUv1, aUv2, aUv3;
#ifdef INSTANCED
in mat4 aPlace;
#else
const mat4 aPlace = mat4(1);
#endif
out float gl_ClipDistance[4];

// A point of the mesh in the world.
vec3 ToWorld(vec3 point) { return (_Place * aPlace * vec4(point, 1)).xyz; }

// A direction of the mesh in the world, of any length.
vec3 TurnToWorld(vec3 direction) { return mat3(_Place) * mat3(aPlace) * direction; }

// A point of the world in the picture.
vec4 ToPicture(vec3 world) { return _Projection * (_View * vec4(world, 1)); }

// A point of the mesh in the picture, cut off outside of the clip rectangle.
vec4 Project(vec3 point)
{
    gl_ClipDistance[0] = point.x - _Clip.x;
    gl_ClipDistance[1] = point.y - _Clip.y;
    gl_ClipDistance[2] = _Clip.z - point.x;
    gl_ClipDistance[3] = _Clip.w - point.y;
    return ToPicture(ToWorld(point));
}
#endif
