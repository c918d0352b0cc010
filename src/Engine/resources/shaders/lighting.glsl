// Diffuse lighting from the lights that the engine sets per camera. _LightPlaces[i].w is the range, 0 for a directional light.
#include "shadows.glsl"
uniform int _LightCount, _MainLight;
uniform vec4 _LightPlaces[8], _LightDirections[8], _LightColors[8];

const vec3 ambient = vec3(0.35);

vec3 Light(vec3 point, vec3 direction)
{
    // A mesh without normals is lit by its faces.
    vec3 face = cross(dFdx(point), dFdy(point)) * determinant(mat3(_View)), normal = direction == vec3(0) ? face : direction;
    normal /= max(length(normal), 1e-20);
    vec3 sum = ambient;
    for (int i = 0; i < _LightCount; i++)
    {
        vec3 towards = -_LightDirections[i].xyz;
        float strength = 1;
        float range = _LightPlaces[i].w;
        if (range > 0)
        {
            vec3 way = _LightPlaces[i].xyz - point;
            float share = length(way) / range;
            towards = normalize(way);
            strength = clamp(1 - share * share, 0, 1);
            strength *= strength;
            // The soft edge of a spot light's cone. Other lights have an edge of -2, which every direction passes.
            float edge = _LightDirections[i].w;
            strength *= smoothstep(edge, edge + 0.05, dot(-towards, _LightDirections[i].xyz));
        }
        if (i == _MainLight)
            strength *= MainShadow(point, normal);
        sum += _LightColors[i].rgb * strength * max(dot(normal, towards), 0);
    }
    return sum;
}
