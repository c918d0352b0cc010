using Engine.Application;

namespace BrennAsset;

/// <summary>Reads and writes the recorders' JSON files.</summary>
internal static class RecordFile
{
    private const int Indent = 4;

    public static string PathOf(string fileName) => $"{PathHelper.GetPersistentRootPath()}/Record/{fileName}";

    /// <summary>Null when there is no file.</summary>
    public static T? Read<T>(string path) where T : class => File.Exists(path) ? Json.Read<T>(FileUtility.ReadAllText(path)) : null;

    public static void Write(string path, object data) => FileUtility.CreateFile(path, Json.Write(data, JsonStyle.Fields, Indent));
}
