// Shadow lookups with one tap each and no branches. Software OpenGL pays for every tap of the built-in "shadows.glsl", taken or not.
uniform sampler2DShadow _MainLightShadowmapTexture, _UniqueMainLightShadowMap;
uniform mat4 _MainLightWorldToShadow[5], _WorldToUniqueShadowMatrices[3], _OffsetMatrices[2];
uniform vec4 _MainLightShadowParams, _UniqueShadowParams;

bool IsOnMap(vec2 point) { return max(abs(point.x - 0.5), abs(point.y - 0.5)) < 0.495; }

// The share of the sunlight that reaches a point.
float IslandShadow(vec3 world)
{
#ifdef _MAIN_LIGHT_SHADOWS
    vec3 point = (_MainLightWorldToShadow[0] * vec4(world, 1)).xyz;
    return mix(1, texture(_MainLightShadowmapTexture, point), IsOnMap(point.xy) ? _MainLightShadowParams.x : 0);
#else
    return 1.0;
#endif
}

// The same for ground behind the hero. Each slice of the map holds all that its camera sees of the figure, so one tap is enough.
float HeroShadow(vec3 world)
{
    vec3 head = (_WorldToUniqueShadowMatrices[0] * vec4(world, 1)).xyz * 0.5 + 0.5, body = (_WorldToUniqueShadowMatrices[1] * vec4(world, 1)).xyz * 0.5 + 0.5;
    vec2 point = (IsOnMap(body.xy) ? _OffsetMatrices[1] * vec4(body, 1) : _OffsetMatrices[0] * vec4(head, 1)).xy;
    float lit = texture(_UniqueMainLightShadowMap, vec3(point, min(body.z, 0.999)));
    return mix(1, lit, IsOnMap(body.xy) || IsOnMap(head.xy) ? _UniqueShadowParams.x : 0);
}
