/// <summary>One part of a character, or the model of an item.</summary>
public class ActorElementData(string? meshName, Color[]? colors, float scale) : ActorResDataBase
{
    public string? mMeshName = meshName;
    public Color[]? mColors = colors;
    public float mScale = scale;

    /// <summary>The resource key of the part's template.</summary>
    public string? mesh => mMeshName;

    public Color[]? colors
    {
        get => mColors;
        set => mColors = value;
    }

    public float scale => mScale;

    public void Change(string? meshName, Color[]? colors, float scale)
    {
        mMeshName = meshName;
        mColors = colors;
        mScale = scale;
    }

    /// <summary>Compares colors within tolerance, mesh and scale exactly. False when either color array is null.</summary>
    public bool IsEqual(string? meshName, Color[]? colors, float scale)
    {
        if (mMeshName != meshName || mScale != scale || mColors is null || colors is null || mColors.Length != colors.Length)
            return false;
        for (int i = 0; i < colors.Length; i++)
        {
            if (mColors[i] != colors[i])
                return false;
        }

        return true;
    }
}
