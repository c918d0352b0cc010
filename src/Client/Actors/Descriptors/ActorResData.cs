using Engine.Application;
using QUON.Common;
using QUON.Resource;

/// <summary>A character built from parts on one skeleton.</summary>
public class ActorResData : ActorResDataBase
{
    public string? mActorBone;
    public Dictionary<EActorElementType, ActorElementData> mActorElementData = [];
    public string? mAnimController;
    public List<string>? mAnimations;

    public ActorResData() => assembleType = EAssembleType.Character;

    /// <summary>The resource key of the skeleton template.</summary>
    public string? ActorBone
    {
        get => mActorBone;
        set => mActorBone = value;
    }

    /// <summary>The resource key of the animation controller; with dynamic animation, the folder of the clips.</summary>
    public string? AnimContr
    {
        get => mAnimController;
        set => mAnimController = value;
    }

    /// <summary>The clip names for dynamic animation. The first one plays by default.</summary>
    public List<string>? Animations
    {
        get => mAnimations;
        set => mAnimations = value;
    }

    /// <summary>Sets the skeleton key. An empty key is ignored and returns false.</summary>
    public bool SetActorBone(string? boneName)
    {
        if (string.IsNullOrEmpty(boneName))
            return false;
        mActorBone = boneName;
        return true;
    }

    /// <summary>Fills a slot. False for an empty key, and with an error when the slot already holds these values.</summary>
    /// <param name="colors">Not shown. Dye a character with <see cref="CharacterInstance.CreateColor"/>.</param>
    public bool AddData(EActorElementType elementType, string? meshName, Color[]? colors, float scale)
    {
        if (string.IsNullOrEmpty(meshName))
            return false;
        if (GetElementData(elementType)?.IsEqual(meshName, colors, scale) == true)
        {
            Log.Error("same!!!!!!!!!!!!");
            return false;
        }

        return ChangeData(elementType, meshName, colors, scale);
    }

    /// <summary>Fills a slot unconditionally. An existing element is changed in place.</summary>
    public bool ChangeData(EActorElementType elementType, string? meshName, Color[]? colors, float scale)
    {
        if (GetElementData(elementType) is { } element)
            element.Change(meshName, colors, scale);
        else
            mActorElementData[elementType] = new ActorElementData(meshName, colors, scale);
        return true;
    }

    /// <summary>Null for an empty slot.</summary>
    public ActorElementData? GetElementData(EActorElementType elementType) => mActorElementData.GetValueOrDefault(elementType);

    public void Clear()
    {
        mActorBone = "";
        mAnimController = "";
        mActorElementData.Clear();
        mAnimations?.Clear();
        mAnimations = null;
    }
}
