using Engine.Application;

namespace varn;

/// <summary>Locates a raw file in the project folder, in the editor's simulate mode.</summary>
public class RawFileEditorRequest(bool async) : RawFileRequest(async)
{
    public override void Load()
    {
        string path = mainBundle.EditorAssetPath;
        GetSubResType(path);
        FilePath = SubResType == ESubResType.Video ? $"{Folders.Program}/{path.Replace("Assets/", "", StringComparison.Ordinal)}" : path;
        if (!File.Exists(FilePath))
            error = FilePath + "is not existed~~";
        loadState = IsAsync ? LoadState.Loading : LoadState.Loaded;
    }

    public override bool Update()
    {
        if (loadState == LoadState.Init)
            return true;
        if (loadState == LoadState.Loading)
            loadState = LoadState.Loaded;
        else
            Complete();
        return false;
    }
}
