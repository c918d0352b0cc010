using Engine.Scene;

namespace SceneOrnament;

/// <summary>The meshes and materials of all ornaments. A resource's id is its 1-based position in <see cref="ListRes"/>.</summary>
public sealed class OrnamentResCollector : DataObject
{
    public List<EngineObject?> ListRes = [];

    private readonly Dictionary<EngineObject, int> idsByResource = [];
    private readonly Dictionary<int, EngineObject> resourcesById = [];

    /// <summary>Appends a resource, also when it is already listed.</summary>
    public void AddRes(EngineObject res)
    {
        ArgumentNullException.ThrowIfNull(res);
        BuildMapsIfEmpty();
        ListRes.Add(res);
        Map(res, ListRes.Count);
    }

    /// <summary>The id of the resource's last entry, or -1 when it is null or not listed.</summary>
    public int GetID(EngineObject? obj)
    {
        BuildMapsIfEmpty();
        return obj != null ? idsByResource.GetValueOrDefault(obj, -1) : -1;
    }

    /// <summary>Null for an unknown id, and for every id until <see cref="GetID"/> or <see cref="AddRes"/> has been called.</summary>
    public EngineObject? GetRes(int id) => resourcesById.GetValueOrDefault(id);

    private void BuildMapsIfEmpty()
    {
        if (idsByResource.Count > 0)
            return;
        for (int i = 0; i < ListRes.Count; i++)
        {
            if (ListRes[i] is { } resource)
                Map(resource, i + 1);
        }
    }

    private void Map(EngineObject resource, int id)
    {
        idsByResource[resource] = id;
        resourcesById[id] = resource;
    }
}
