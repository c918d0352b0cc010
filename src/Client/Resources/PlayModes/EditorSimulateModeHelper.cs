namespace BrennAsset;

/// <summary>Makes the manifest of the project's folder, in the project's editor.</summary>
public static class EditorSimulateModeHelper
{
    public static string SimulateBuild(string packageName) => throw new NotSupportedException("Only support in stage editor !");
}
