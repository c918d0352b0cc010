// The vertex stage shared by lit shaders: baked skinning, the world position and the outputs for surface.glsl.
#include "engine.glsl"
out vec4 color;
out vec2 uv;
out vec3 normal, world;

#ifdef BAKED
uniform sampler2D _SkinningTex;

vec3 Turn(vec4 rotation, vec3 v) { return v + 2 * cross(rotation.xyz, cross(rotation.xyz, v) + rotation.w * v); }

// Fetches a bone's dual quaternion for the current animation frame from two texels: the real part and the dual part.
void Bone(float number, out vec4 real, out vec4 dual)
{
    int width = textureSize(_SkinningTex, 0).x, first = int(_CurFramIndex + 0.5) + 2 * int(number);
    real = texelFetch(_SkinningTex, ivec2(first % width, first / width), 0);
    dual = texelFetch(_SkinningTex, ivec2((first + 1) % width, (first + 1) / width), 0);
}

void Bend(inout vec3 point, inout vec3 direction)
{
    vec4 real = vec4(0), dual = vec4(0);
    for (int i = 0; i < 4; i++)
    {
        if (aWeights[i] <= 0)
            continue;
        vec4 boneReal, boneDual;
        Bone(aBones[i], boneReal, boneDual);
        // q and -q are the same rotation, but only quaternions in the same hemisphere blend correctly.
        float weight = dot(real, boneReal) < 0 ? -aWeights[i] : aWeights[i];
        real += boneReal * weight;
        dual += boneDual * weight;
    }
    float size = length(real);
    if (size < 0.0001)
        return;
    real /= size;
    dual /= size;
    direction = Turn(real, direction);
    point = Turn(real, point) + 2 * (real.w * dual.xyz - dual.w * real.xyz + cross(real.xyz, dual.xyz));
}
#else
void Bend(inout vec3 point, inout vec3 direction) { }
#endif

// Writes all vertex outputs except gl_Position.
void Shape()
{
    vec3 point = aPosition, direction = aNormal;
    Bend(point, direction);
    Cut(point);
    world = ToWorld(point);
    normal = TurnToWorld(direction);
    color = aColor;
    uv = aUv0;
}
