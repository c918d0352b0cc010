// The island's lighting: the main light plus a bluish sky. Much cheaper than "Stage/Lit", which matters under software OpenGL.
uniform vec4 _LightDirections[8], _LightColors[8];

vec3 Skylight(vec3 normal) { return vec3(0.51, 0.55, 0.67) + 0.06 * normal.y; }

// The root brightens the walls, which the sun only grazes.
vec3 Sunlight(vec3 normal) { return _LightColors[0].rgb * 0.52 * sqrt(max(-dot(normal, _LightDirections[0].xyz), 0)); }
