namespace Builder.Configuration;

/// <summary>A configuration sheet to write, with its rows either by id or by string key.</summary>
public sealed record ConfigSheet(string Name, IReadOnlyDictionary<int, object>? ById = null, IReadOnlyDictionary<string, object>? ByKey = null);
