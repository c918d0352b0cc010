namespace Builder.Configuration;

/// <summary>A sheet to be written: its rows by number or by key.</summary>
public sealed record ConfigSheet(string Name, IReadOnlyDictionary<int, object>? ById = null, IReadOnlyDictionary<string, object>? ByKey = null);
