using Engine.Application;
using Engine.Scene;

/// <summary>The indices of the client's layers, cached after the first lookup.</summary>
public static class LayerUtils
{
    private static readonly string[] names =
        ["Default", "Entity", "UI", "UIHide", "Terrain", "Object", "Skybox", "Avatar", "Building", "Cinema", "SkinInstance", "Occluder"];

    private static readonly int[] layers = new int[names.Length];

    static LayerUtils()
    {
        ResetStatics();
        App.Ended += ResetStatics;
    }

    public static int DefaultLayer => GetLayer(0);
    public static int EntityLayer => GetLayer(1);
    public static int UILayer => GetLayer(2);
    public static int HideLayer => GetLayer(3);
    public static int TerrainLayer => GetLayer(4);
    public static int ObjectLayer => GetLayer(5);
    public static int SkyBoxLayer => GetLayer(6);
    public static int AvatarLayer => GetLayer(7);
    public static int BuildingLayer => GetLayer(8);
    public static int CinemaLayer => GetLayer(9);
    public static int SkinInstance => GetLayer(10);
    public static int OccluderLayer => GetLayer(11);

    private static int GetLayer(int i) => layers[i] >= 0 ? layers[i] : layers[i] = Layers.Number(names[i]);

    private static void ResetStatics() => Array.Fill(layers, -1);
}
