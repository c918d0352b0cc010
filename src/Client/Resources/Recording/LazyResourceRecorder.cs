/*
 * Collects the paths used while a lazy tag is selected, and merges them into a JSON file that maps
 * each path to its tags. StartRecord opens a recording in CurRecordData, RecordAsset and
 * RecordBundle fill it, and SaveRecord moves its paths into LazyRecordData and writes the file.
 * The static map and the two lists of LazyRecordData share the same LazyPathTagInfo objects, so
 * additions and removals must be made in both. GetLazyRecordData loads them on first need and has
 * to run before either is used. DrawRecordPanel drives all this from debug buttons.
 */
using Engine.Application;
using Engine.Text;
using Engine.Ui;

namespace BrennAsset;

/// <summary>Records which assets and bundles a feature uses, under the lazy tag by which they will be downloaded.</summary>
public class LazyResourceRecorder : SingletonBase<LazyResourceRecorder>
{
    public const string RECORD_FILE_NAME = "lazy_res_list.txt";

    private const float ButtonHeight = 50, TagButtonHeight = 30;

    /// <summary>
    /// Set when a recording gains a path it didn't have, and shown as an asterisk on the save
    /// button. SaveRecord leaves it alone; the panel clears it after a successful save.
    /// </summary>
    public static bool dirty;

    public string CurRecordLazyTag = "";
    public MiniResRecordData? CurRecordData;

    private string[]? lazyTags;
    private bool showOptions;

    static LazyResourceRecorder() => App.Ended += static () =>
    {
        dirty = false;
        ResetData();
    };

    public static LazyResRecordData? LazyRecordData { get; private set; }

    /// <summary>Everything recorded, by path.</summary>
    public static Dictionary<string, LazyPathTagInfo>? LazyPathTagInfoMap { get; private set; }

    private static string FilePath => RecordFile.PathOf(RECORD_FILE_NAME);

    private static DebugStyle TitleStyle =>
        field ??= new DebugStyle { Color = new Color(1, 235 / 255f, 4 / 255f, 1), Anchor = TextAnchor.MiddleCenter, FontSize = 26 };

    /// <summary>
    /// Both are needed: EndRecording clears only the tag, and StartRecord with an empty tag leaves
    /// the recorder inactive.
    /// </summary>
    private bool IsRecording => CurRecordLazyTag.Length > 0 && CurRecordData != null;

    /// <summary>Records an asset and its bundles. Does nothing unless a recording is active.</summary>
    public static void RecordAsset(IBundleServices bundleServices, AssetInfo assetInfo)
    {
        if (GetInstance() is { IsRecording: true } recorder)
            dirty |= recorder.CurRecordData!.Add(bundleServices, assetInfo);
    }

    public static void RecordBundle(BundleInfo bundleInfo) => RecordBundle(bundleInfo.Bundle.BundleName);

    public static void RecordBundle(string bundleName)
    {
        if (GetInstance() is { IsRecording: true } recorder)
            dirty |= recorder.CurRecordData!.Add(bundleName);
    }

    /// <summary>
    /// Discards what an unsaved recording has collected. The saved records stay untouched until
    /// SaveRecord.
    /// </summary>
    public void StartRecord(string lazyTag)
    {
        dirty = false;
        CurRecordLazyTag = lazyTag;
        CurRecordData = new MiniResRecordData();
    }

    /// <summary>Saves the recording, replacing earlier ones of the same tag. False if no recording is active.</summary>
    public bool SaveRecord()
    {
        if (!IsRecording)
            return false;
        // Comes first because it also loads LazyRecordData and the map, which AddTag needs. If the
        // tag was on x and y and the new recording has y and z, then x loses it, and y and z carry
        // it afterwards.
        DeleteLazyTag(CurRecordLazyTag);
        AddTag(CurRecordData!.assetPaths, LazyRecordData!.assetPaths);
        AddTag(CurRecordData.bundlePaths, LazyRecordData.bundlePaths);
        RecordFile.Write(FilePath, LazyRecordData);
        Log.Info($"====== Record: LazyTag {CurRecordLazyTag} SaveRecord {FilePath}");
        return true;
    }

    /// <summary>Removes a tag from all recorded paths, and drops the paths that have no other tag.</summary>
    public void DeleteLazyTag(string lazyTag)
    {
        GetLazyRecordData();
        // The matches are copied to an array because the loop removes entries from the map it
        // searches. The change stays in memory until the next SaveRecord.
        foreach (LazyPathTagInfo info in LazyPathTagInfoMap!.Values.Where(info => info.tagList.Contains(lazyTag)).ToArray())
        {
            if (info.tagList.Count > 1)
            {
                info.tagList.Remove(lazyTag);
                continue;
            }

            LazyPathTagInfoMap.Remove(info.path);
            // The map doesn't tell assets from bundles, so an entry that isn't among the assets is
            // removed from the bundles.
            if (!LazyRecordData!.assetPaths.Remove(info))
                LazyRecordData.bundlePaths.Remove(info);
        }
    }

    /// <summary>Loads the record file, unless it is loaded already.</summary>
    public void GetLazyRecordData()
    {
        if (LazyPathTagInfoMap != null)
            return;
        LazyRecordData = RecordFile.Read<LazyResRecordData>(FilePath) ?? new LazyResRecordData();
        // Asset paths and bundle names share one key space; ToDictionary throws if the file holds
        // a path twice.
        LazyPathTagInfoMap = LazyRecordData.assetPaths.Concat(LazyRecordData.bundlePaths).ToDictionary(info => info.path);
    }

    public List<string>? GetLazyTagList(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return null;
        GetLazyRecordData();
        return LazyPathTagInfoMap!.GetValueOrDefault(path)?.tagList;
    }

    public void ClearData() => ResetData();

    public void GetLazyTags()
    {
        List<string> configured = BrennAssetConfig.BrennAssetCfgInstance.LazyTagList;
        // Before the first copy the length is null, which differs from any count, so the tags are
        // copied then too.
        if (lazyTags?.Length != configured.Count)
            lazyTags = [.. configured];
    }

    public int GetOptionCount() => showOptions ? lazyTags?.Length ?? 0 : 0;

    /// <summary>Draws the recording buttons and returns the number of tag options listed below them.</summary>
    public int DrawRecordPanel(DebugStyle? buttonStyle, float buttonW)
    {
        GetLazyTags();
        DebugUi.Space(25);
        DebugUi.Label("按需下载录制", TitleStyle);
        DebugUi.Space(5);
        if (DebugUi.Button(CurRecordLazyTag.Length > 0 ? CurRecordLazyTag : "选择录制Tag", buttonStyle, buttonW, ButtonHeight))
            showOptions = !showOptions;
        // Closes the list if no tags are configured. While it is open, the save, cancel and delete
        // buttons are not drawn.
        showOptions &= lazyTags!.Length > 0;
        if (showOptions)
            return DrawTags(buttonW);
        if (CurRecordLazyTag.Length > 0)
            DrawRecording(buttonW);
        DebugUi.Space(2);
        if (DebugUi.Button("删除全部按需下载记录", null, buttonW, ButtonHeight))
            DeleteAll();
        return 0;
    }

    /// <summary>
    /// Makes the next GetLazyRecordData read the file again; changes that were not saved are lost.
    /// </summary>
    private static void ResetData() => (LazyRecordData, LazyPathTagInfoMap) = (null, null);

    private int DrawTags(float buttonW)
    {
        // The loop goes on after a click, so that the remaining buttons are still drawn in this
        // pass.
        foreach (string tag in lazyTags!)
        {
            if (!DebugUi.Button(tag, null, buttonW, TagButtonHeight))
                continue;
            StartRecord(tag);
            showOptions = false;
        }

        // Read after the loop: picking a tag has closed the list, so the result is then 0.
        return GetOptionCount();
    }

    private void DrawRecording(float buttonW)
    {
        DebugUi.Space(2);
        // SaveRecord runs only on a click. The recording stays active afterwards, and a later save
        // includes the paths saved now.
        if (DebugUi.Button(dirty ? "保存按需录制【*】" : "保存按需录制", null, buttonW, ButtonHeight) && SaveRecord())
        {
            Log.Info($"保存【{FilePath}】成功！");
            dirty = false;
        }

        DebugUi.Space(2);
        if (DebugUi.Button("取消按需录制", null, buttonW, ButtonHeight))
            EndRecording();
    }

    private void DeleteAll()
    {
        if (File.Exists(FilePath))
            File.Delete(FilePath);
        // The order matters: GetLazyRecordData returns early while old data is in memory, and
        // would load the old records again if the file still existed. This way it creates empty
        // data.
        ResetData();
        GetLazyRecordData();
        Log.Info($"删除【{FilePath}】成功！");
        EndRecording();
    }

    private void EndRecording()
    {
        CurRecordLazyTag = "";
        dirty = false;
    }

    private void AddTag(List<string> paths, List<LazyPathTagInfo> into)
    {
        foreach (string path in paths)
        {
            // A known path keeps its entry and gains the tag, so [A] becomes [A, B] when B is
            // recorded. Only a new path is added to the list, which keeps the map and the lists in
            // step.
            if (!LazyPathTagInfoMap!.TryGetValue(path, out LazyPathTagInfo? info))
            {
                info = new LazyPathTagInfo { path = path };
                LazyPathTagInfoMap.Add(path, info);
                into.Add(info);
            }

            if (!info.tagList.Contains(CurRecordLazyTag))
                info.tagList.Add(CurRecordLazyTag);
        }
    }
}
