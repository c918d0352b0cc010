// For passes that draw into a shadow map.
#include "shape.glsl"

// Moves the surface away from the light: by bias.x, and by up to bias.y along its normal, the more it slants.
void Cast(vec3 towardsLight, vec4 bias)
{
    Shape();
    vec3 outwards = normal / max(length(normal), 0.00001);
    float facing = dot(towardsLight, outwards);
    // A double-sided surface may be lit from behind, and a mesh may have no normals.
    vec3 litSide = facing < 0 ? -outwards : facing > 0 ? outwards : towardsLight;
    gl_Position = ToPicture(world + towardsLight * bias.x + litSide * ((1 - min(abs(facing), 1)) * bias.y));
}
