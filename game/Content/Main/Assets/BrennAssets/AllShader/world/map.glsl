uniform sampler2D _MapTex;

const float mapSize = 400;
const vec3 shallowWater = vec3(0.42, 0.82, 0.84);

// The distances to the shore and to the nearest road in metres, and how wooded the ground is from 0 to 1.
vec3 MapAt(vec2 position) { return (textureLod(_MapTex, position / mapSize + 0.5, 0).rgb - vec3(0.5, 0.5, 0)) * vec3(32, 8, 1); }

// Like smoothstep around 0, but linear.
float Edge(float value, float width) { return clamp(value / width + 0.5, 0, 1); }

vec3 GroundColor(vec3 map, vec3 water)
{
    vec3 grass = mix(vec3(0.63, 0.76, 0.36), vec3(0.30, 0.55, 0.29), clamp(map.z * 1.9 - 0.4, 0, 1));
    vec3 color = mix(vec3(0.85, 0.74, 0.53), grass, Edge(map.y, 0.35));
    color = mix(vec3(0.93, 0.85, 0.63), color, Edge(map.x - 2.6, 0.7));
    return mix(water, color, Edge(map.x, 0.25));
}
