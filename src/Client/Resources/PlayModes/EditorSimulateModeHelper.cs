namespace BrennAsset;

/// <summary>Builds the manifest for the simulate mode. Only the editor supports that, so here it throws.</summary>
public static class EditorSimulateModeHelper
{
    public static string SimulateBuild(string packageName) => throw new NotSupportedException("Only support in stage editor !");
}
