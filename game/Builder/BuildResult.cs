using BrennAsset;

namespace Builder;

/// <summary>The packages and warnings of a build.</summary>
public sealed record BuildResult(IReadOnlyList<BuiltPackage> Packages, IReadOnlyList<string> Warnings)
{
    public BuiltPackage Main => Packages.First(package => package.Name == BrennAssetDefine.MainPackageName);

    public BuiltPackage Corvo => Packages.First(package => package.Name == BrennAssetDefine.CorvoPackageName);
}

/// <summary>A package with its manifest.</summary>
/// <param name="Version">The package's version on the content server.</param>
/// <param name="Written">How many bundles are new since the last build.</param>
public sealed record BuiltPackage(string Name, string Version, PackageManifest Manifest, int Written);
