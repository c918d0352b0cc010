out vec4 result;

// Red counts the layers, up to 15.
void main()
{
    result = vec4(1.0 / 15, 0, 0, 1);
}
