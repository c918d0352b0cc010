/*
 * Collects the distinct assets and bundles used during a run in the static MiniRecordData, and
 * answers whether a given one is in the record. StartMiniRecord opens an empty record, the Record
 * methods add to it, and SaveRecord writes it as JSON. These static methods work without the
 * component, which GetInstance creates on demand and which holds only the position and style of a
 * debug label.
 */
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace BrennAsset;

/// <summary>Records which assets and bundles a run of the game uses, to help choose what goes into the initial download.</summary>
public class ResourceRecorder : StageBehaviour
{
    public const string MINI_RECORD_FILE_NAME = "mini_res_list.txt";
    public const int Width = 350;
    public const int Height = 350;

    /// <summary>
    /// Set when a call adds something new; a path recorded before leaves it as it is.
    /// </summary>
    public static bool dirty;

    public Rect rect = new(0, 0, Width, Height);
    public DebugStyle? labelStyle;
    public int ActualHeight = Height;

    private static ResourceRecorder? instance;

    static ResourceRecorder() => App.Ended += static () =>
    {
        instance = null;
        MiniRecordData = null;
        dirty = false;
    };

    public static MiniResRecordData? MiniRecordData { get; private set; }

    private static string FilePath => RecordFile.PathOf(MINI_RECORD_FILE_NAME);

    public static ResourceRecorder GetInstance()
    {
        if (instance == null)
        {
            // The holder outlives scene changes, so that one component serves the whole run.
            var holder = new SceneObject(nameof(ResourceRecorder));
            holder.KeepAcrossScenes();
            instance = holder.Add<ResourceRecorder>();
        }

        return instance;
    }

    /// <summary>
    /// Replaces the record in memory; the saved file stays until SaveRecord overwrites it.
    /// </summary>
    public static void StartMiniRecord()
    {
        MiniRecordData = new MiniResRecordData();
        Log.Info("====== Mini Record: StartRecord");
    }

    /// <summary>Records an asset and its bundles. Does nothing unless a recording is active.</summary>
    public static void RecordAsset(IBundleServices bundleServices, AssetInfo assetInfo) => dirty |= MiniRecordData?.Add(bundleServices, assetInfo) == true;

    public static void RecordBundle(BundleInfo bundleInfo) => RecordMiniBundle(bundleInfo.Bundle.BundleName);

    public static void RecordMiniBundle(string bundleName) => dirty |= MiniRecordData?.Add(bundleName) == true;

    public static bool SaveRecord()
    {
        if (MiniRecordData == null)
            return false;
        RecordFile.Write(FilePath, MiniRecordData);
        Log.Info($"====== Record: SaveRecord {FilePath}");
        return true;
    }

    /// <summary>The active recording, else the saved one, else null.</summary>
    public static MiniResRecordData? GetMiniRecordData() => MiniRecordData ??= RecordFile.Read<MiniResRecordData>(FilePath);

    /// <summary>
    /// GetMiniRecordData keeps the file it reads in MiniRecordData, so later checks don't read it
    /// again, and later RecordAsset calls add to it. Without a record or a file, the answer is
    /// false.
    /// </summary>
    public static bool CheckAssetIsMiniRes(string? path) => !string.IsNullOrEmpty(path) && GetMiniRecordData()?.assetPaths.Contains(path) == true;

    public static bool CheckBundleIsMiniRes(string? name) => !string.IsNullOrEmpty(name) && GetMiniRecordData()?.bundlePaths.Contains(name) == true;

    public static void ClearData() => MiniRecordData = null;

    public static Texture GenerateColorTexture(Color color)
    {
        var texture = new Texture(1, 1);
        texture.Write([color.To32()]);
        return texture;
    }

    protected override void OnCreated()
    {
        // Centred at the top edge: on a screen 1920 wide, x is (1920 - 350) / 2 = 785.
        rect = new Rect((Screen.Width - Width) / 2, 0, Width, Height);
        labelStyle = new DebugStyle
        {
            Color = new Color(0, 1, 1, 1),
            Anchor = TextAnchor.MiddleCenter,
            FontSize = 26,
            Background = GenerateColorTexture(new Color(0, 0, 0, 0.5f)),
            PressedBackground = GenerateColorTexture(new Color(0, 0, 0, 1)),
        };
    }
}
