using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

/// <summary>Maps sprite names to the atlases that contain them.</summary>
public class AtlasSpriteMapData : DataObject
{
    public List<AtlasSpriteData> AtlasSpriteDataList = [];

    static AtlasSpriteMapData() => App.Ended += static () => DictData.Clear();

    /// <summary>The atlas of each sprite, by name; filled by <see cref="Init"/>.</summary>
    public static Dictionary<string, string> DictData { get; } = [];

    /// <summary>The atlas that holds a sprite; null for an unknown one.</summary>
    public static string? GetAtlasName(string spriteName) => DictData.GetValueOrDefault(spriteName);

    /// <summary>Replaces <see cref="DictData"/> with this asset's list; throws if a sprite name occurs twice.</summary>
    public void Init()
    {
        DictData.Clear();
        foreach (AtlasSpriteData atlas in AtlasSpriteDataList)
        {
            foreach (string sprite in atlas.spriteList)
                DictData.Add(sprite, atlas.atlasName);
        }
    }

    /// <summary>Builds the list from atlases. A sprite name that occurs in several is assigned to the first.</summary>
    public void InitData(IEnumerable<SpriteSheet> atlases)
    {
        ArgumentNullException.ThrowIfNull(atlases);
        AtlasSpriteDataList.Clear();
        var known = new HashSet<string>();
        foreach (SpriteSheet atlas in atlases)
        {
            if (atlas.All.Count == 0)
                continue;
            var entry = new AtlasSpriteData { atlasName = atlas.Name };
            foreach (Sprite sprite in atlas.All)
            {
                string name = sprite.Name.Replace("(Clone)", "", StringComparison.Ordinal);
                if (known.Add(name))
                    entry.spriteList.Add(name);
            }

            AtlasSpriteDataList.Add(entry);
        }
    }

    [Stored]
    public class AtlasSpriteData
    {
        public string atlasName = "";
        public List<string> spriteList = [];
    }
}
