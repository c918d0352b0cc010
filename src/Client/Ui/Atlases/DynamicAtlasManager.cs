/*
 * Creates an atlas the first time its page size is requested and keeps it, while one pool of image
 * records serves the atlases of all sizes.
 */
namespace QUON.Common;

/// <summary>Owns one <see cref="DynamicAtlas"/> per page size.</summary>
public class DynamicAtlasManager : SingletonBase<DynamicAtlasManager>
{
    private readonly Dictionary<DynamicAtlasGroup, DynamicAtlas> atlases = [];
    private readonly Stack<GetImageData> spare = [];

    public DynamicAtlas GetDynamicAtlas(DynamicAtlasGroup group)
    {
        if (!atlases.TryGetValue(group, out DynamicAtlas? atlas))
            atlases.Add(group, atlas = new DynamicAtlas(group));
        return atlas;
    }

    public GetImageData AllocateGetImageData() => spare.TryPop(out GetImageData? data) ? data : new GetImageData();

    public void ReleaseGetImageData(GetImageData data)
    {
        ArgumentNullException.ThrowIfNull(data);
        // Clears callbacks and count before pooling; key, url and Loaded stay until
        // DynamicAtlas.Add overwrites them.
        data.Recycle();
        spare.Push(data);
    }
}
