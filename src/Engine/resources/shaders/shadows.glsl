// Samples the main light's shadow maps. Uniforms that no pass has set are zero, which means no shadow.
#ifdef _MAIN_LIGHT_SHADOWS
uniform sampler2DShadow _MainLightShadowmapTexture;
uniform mat4 _MainLightWorldToShadow[5];
uniform vec4 _MainLightShadowParams, _MainLightShadowmapSize;
#endif
uniform sampler2DShadow _UniqueMainLightShadowMap;
uniform mat4 _WorldToUniqueShadowMatrices[3], _OffsetMatrices[2];
uniform vec4 _UniqueShadowParams, _UniqueShadowmapSize, _UniqueShadowOffset0, _UniqueShadowOffset1, _UniqueShadowOffset2, _UniqueShadowOffset3;

float Lit(sampler2DShadow map, vec3 place, bool soft, vec4 a, vec4 b, vec4 c, vec4 d)
{
    if (!soft)
        return texture(map, place);
    return (texture(map, place + a.xyz) + texture(map, place + b.xyz) + texture(map, place + c.xyz) + texture(map, place + d.xyz)) / 4;
}

bool IsInside(vec3 place) { return all(greaterThanEqual(place, vec3(0))) && all(lessThanEqual(place, vec3(1))); }

float MainShadow(vec3 world, vec3 normal)
{
    float lit = 1;
#ifdef _MAIN_LIGHT_SHADOWS
    // The casters' bias is sized for hard shadows. The soft filter reaches further, so the receiver steps one texel off its surface.
    mat4 toMap = _MainLightWorldToShadow[0];
    float texel = _MainLightShadowmapSize.x / max(length(vec3(toMap[0].x, toMap[1].x, toMap[2].x)), 1e-9);
    vec3 place = (toMap * vec4(world + normal * (texel * _MainLightShadowParams.y), 1)).xyz;
    if (_MainLightShadowParams.x > 0 && IsInside(place))
    {
        vec4 tap = vec4(_MainLightShadowmapSize.xy * 0.5, 0, 0), mirrored = tap * vec4(-1, 1, 0, 0);
        lit = Lit(_MainLightShadowmapTexture, place, _MainLightShadowParams.y > 0, tap, -tap, mirrored, -mirrored);
        vec3 way = world - _CameraPosition;
        float faded = clamp(dot(way, way) * _MainLightShadowParams.z + _MainLightShadowParams.w, 0, 1);
        lit = mix(mix(1, lit, _MainLightShadowParams.x), 1, faded);
    }
#endif
    // The per-character shadow map has one slice for the head and one for the body.
    for (int i = 0; i < 2 && _UniqueShadowParams.x > 0; i++)
    {
        // Two texels off the surface, for the same reason as above.
        mat4 toMap = _WorldToUniqueShadowMatrices[i];
        float texel = 2 * _UniqueShadowmapSize.x / max(length(vec3(toMap[0].x, toMap[1].x, toMap[2].x)), 1e-9);
        vec3 own = (toMap * vec4(world + normal * (2 * texel), 1)).xyz * 0.5 + 0.5;
        // The shadow cameras end right behind the character; the ground beyond their far plane is shadowed too.
        own.z = min(own.z, 1);
        if (toMap[3][3] == 0 || !IsInside(own))
            continue;
        // Keeps the filter out of the neighbouring slice.
        own.xy = clamp(own.xy, 2 * _UniqueShadowmapSize.xy, 1 - 2 * _UniqueShadowmapSize.xy);
        own = (_OffsetMatrices[i] * vec4(own, 1)).xyz;
        if (!IsInside(own))
            continue;
        float there = Lit(_UniqueMainLightShadowMap, own, _UniqueShadowParams.y > 0,
            _UniqueShadowOffset0, _UniqueShadowOffset1, _UniqueShadowOffset2, _UniqueShadowOffset3);
        lit = min(lit, mix(1, there, _UniqueShadowParams.x));
    }
    return lit;
}

float MainShadow(vec3 world) { return MainShadow(world, vec3(0)); }
