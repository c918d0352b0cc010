// Reads the copy of the camera's depth. Give "_CameraDepthTexture" the default "white": without a copy, everything is at the far plane.
uniform sampler2D _CameraDepthTexture;
uniform mat4 _ClipToView; // of the camera, in full-screen passes too

float SceneDepth(vec2 screenUv) { return texture(_CameraDepthTexture, screenUv).r; }

// The view-space position at a depth from 0 to 1; the camera looks along -z.
vec3 ViewPosition(vec2 screenUv, float depth)
{
    vec4 position = _ClipToView * vec4(vec3(screenUv, depth) * 2 - 1, 1);
    return position.xyz / position.w;
}
