using System.Text;
using System.Text.Json;
using BrennAsset;

namespace Builder;

/// <summary>Adds the game's assemblies to the content, with the manifest from which the client loads them.</summary>
internal static class GameCode
{
    private const string Folder = BrennAssetDefine.BRENNASSETS_BUILDIN_PATH + "BinaryData/";

    public static IEnumerable<SourceFile> Read(IReadOnlyList<string> assemblies)
    {
        if (assemblies.Count == 0)
            yield break;
        // Without dots, because the client cuts names there: "Game.Core" and "Game.Ui" would be one file.
        string[] names = [.. assemblies.Select(path => Path.GetFileNameWithoutExtension(path).Replace(".", ""))];
        for (int i = 0; i < names.Length; i++)
        {
            if (!File.Exists(assemblies[i]) || !Path.GetExtension(assemblies[i]).Equals(".dll", StringComparison.OrdinalIgnoreCase))
                throw new ContentException($"There is no assembly {assemblies[i]}: build the game's code first, and name the .dll that comes out.");
            if (Array.IndexOf(names, names[i]) < i)
                throw new ContentException($"The assembly {names[i]} is listed twice.");
            yield return SourceFile.Made($"{Folder}{names[i].ToLowerInvariant()}_dll.bytes", File.ReadAllBytes(assemblies[i]));
        }

        string list = JsonSerializer.Serialize(
            new { VantileVersion = "1", PatchAOTAssemblies = Array.Empty<string>(), HotUpdateAssemblies = names, DHEAssemblies = Array.Empty<string>() });
        yield return SourceFile.Made(Folder + "vantile_manifest.json", Encoding.UTF8.GetBytes(list));
    }
}
