using QUON.Update;

/// <summary>The tags whose bundles this device doesn't need.</summary>
public class UpdateFilterTagsManager : IFilterTagsManager
{
    public const string Jit32 = "Jit32";
    public const string Jit64 = "Jit64";

    public string[] GetFilterTags() => [Jit64];
}
