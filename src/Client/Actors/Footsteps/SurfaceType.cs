namespace Footsteps;

/// <summary>The kind of ground. The value is the red channel of the surface map, from 0 to 255.</summary>
public enum SurfaceType
{
    None = 0,
    Default = 1,
    Grass = 5,
    Stone = 10,
    Sand = 20,
    Snow = 25,
    Wood = 30,
    Water = 35,
    Puddle = 40,
}
