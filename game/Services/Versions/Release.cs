namespace Services.Versions;

/// <summary>Versions of resources and configuration that belong together.</summary>
public sealed record Release(string Resources, string Configuration);
