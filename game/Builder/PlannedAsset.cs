namespace Builder;

/// <summary>An asset's entry for the manifest.</summary>
/// <param name="Address">The key by which the client asks for it.</param>
/// <param name="Needs">The other bundles that have to be open when it is loaded.</param>
public sealed record PlannedAsset(SourceFile File, string Address, PlannedBundle Bundle, IReadOnlyList<PlannedBundle> Needs);
