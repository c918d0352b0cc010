using BrennAsset;

namespace Builder;

/// <summary>What was built.</summary>
public sealed record BuildResult(IReadOnlyList<BuiltPackage> Packages, IReadOnlyList<string> Warnings)
{
    public BuiltPackage Main => Packages.First(package => package.Name == BrennAssetDefine.MainPackageName);

    public BuiltPackage Corvo => Packages.First(package => package.Name == BrennAssetDefine.CorvoPackageName);
}

/// <summary>A package with its manifest.</summary>
/// <param name="Version">That on the server.</param>
/// <param name="Written">How many bundles are new since the last build.</param>
public sealed record BuiltPackage(string Name, string Version, PackageManifest Manifest, int Written);
