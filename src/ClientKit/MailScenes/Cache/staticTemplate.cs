namespace Package.Runtime.DebugDemo;

/// <summary>The texts of the statistics view.</summary>
public sealed class staticTemplate
{
    /// <summary>The question, shown above the reply form.</summary>
    public string mTitle1 = "";

    /// <summary>Shown above the results.</summary>
    public string mTitle2 = "";
    public List<string> mChooses = [];
}
