uniform sampler2D _SourceTex;
in vec2 uv;
out vec4 result;

void main()
{
    // At half size every sample lies on a border between texels; the nudge makes all of them fall to the same side.
    result = texelFetch(_SourceTex, ivec2(uv * vec2(textureSize(_SourceTex, 0)) - 0.01), 0);
}
