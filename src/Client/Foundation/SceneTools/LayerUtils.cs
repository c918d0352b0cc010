using Engine.Application;
using Engine.Scene;

/// <summary>The indices of the client's layers, cached after the first lookup.</summary>
public static class LayerUtils
{
    private static readonly string[] names =
        ["Default", "Entity", "UI", "UIHide", "Terrain", "Object", "Skybox", "Avatar", "Building", "Cinema", "SkinInstance", "Occluder"];

    private static readonly int[] numbers = new int[names.Length];

    static LayerUtils()
    {
        Forget();
        App.Ended += Forget;
    }

    public static int DefaultLayer => Number(0);
    public static int EntityLayer => Number(1);
    public static int UILayer => Number(2);
    public static int HideLayer => Number(3);
    public static int TerrainLayer => Number(4);
    public static int ObjectLayer => Number(5);
    public static int SkyBoxLayer => Number(6);
    public static int AvatarLayer => Number(7);
    public static int BuildingLayer => Number(8);
    public static int CinemaLayer => Number(9);
    public static int SkinInstance => Number(10);
    public static int OccluderLayer => Number(11);

    private static int Number(int i) => numbers[i] >= 0 ? numbers[i] : numbers[i] = Layers.Number(names[i]);

    private static void Forget() => Array.Fill(numbers, -1);
}
