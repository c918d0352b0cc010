/// <summary>Which assemblies a version of the game consists of.</summary>
public class VantileManifest
{
    public string? VantileVersion;
    /// <summary>The built-in assemblies whose full metadata the game's code needs.</summary>
    public List<string>? PatchAOTAssemblies;
    /// <summary>The game's assemblies, in load order.</summary>
    public List<string>? HotUpdateAssemblies;
    public List<DHEAssemblyInfo>? DHEAssemblies;

    public override string ToString() =>
        $"VantileVersion: {VantileVersion}, PatchAOTAssemblies: {Joined(PatchAOTAssemblies)}, "
        + $"HotUpdateAssemblies: {Joined(HotUpdateAssemblies)}, DHEAssemblies: {Joined(DHEAssemblies)}";

    private static string Joined<T>(List<T>? list) => string.Join(",", list ?? []);

    public class DHEAssemblyInfo
    {
        public string? Name;
        public string? aotDllMd5;
        public string? hotDllMd5;

        public override string ToString() => $"Name: {Name}, aotDllMd5: {aotDllMd5}, hotDllMd5: {hotDllMd5}";
    }
}
