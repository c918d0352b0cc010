using QUON.Resource;

namespace QUON.Common;

public partial class CharacterInstance
{
    private readonly Dictionary<int, ShaderParam> shaderParams = [];

    /// <summary>Applies the descriptor's colors to the model.</summary>
    public void InitMaterProperty()
    {
        if (mActorResData is SimpleActorElementData simple)
            (mActorAssemble as SimpleCharacterAssemble)?.InitMaterProperty(simple);
        if (mActorResData is not ActorResData character)
            return;
        for (var slot = EActorElementType.Actor_Body; slot < EActorElementType.Actor_Count; slot++)
        {
            if (character.GetElementData(slot) is { } element)
                ChangePartColor(slot, element.colors);
        }
    }

    /// <inheritdoc cref="CharacterAssemble.ChangePartColor(EActorElementType, Color[])"/>
    public override bool ChangePartColor(EActorElementType elementType, Color[]? colors) =>
        mActorAssemble is CharacterAssemble assemble && assemble.ChangePartColor(elementType, colors);

    public void SetRendersLayer(int layer) => mActorAssemble?.SetRendersLayer(layer);

    public void SetSortingLayer(int sortingLayer) => mActorAssemble?.SetSortingLayer(sortingLayer);

    /// <summary>Sets a property on the latest look or, with <paramref name="oldRes"/>, on the model that it is about to replace.</summary>
    public void SetMaterialFloat(int nameId, float val, bool oldRes = false) => AssembleOf(oldRes)?.SetMaterialFloat(nameId, val);

    /// <inheritdoc cref="SetMaterialFloat"/>
    public void SetMaterialInt(int nameId, int val, bool oldRes = false) => AssembleOf(oldRes)?.SetMaterialInt(nameId, val);

    /// <inheritdoc cref="SetMaterialFloat"/>
    public void SetMaterialColor(int nameId, Color val, bool oldRes = false) => AssembleOf(oldRes)?.SetMaterialColor(nameId, val);

    /// <summary>The parameter that tweens a property; the character owns it. Null when there is none yet and both values are equal.</summary>
    public ShaderParam? CreateFloat(int nameId, float toVal, float poolVal)
    {
        if (shaderParams.TryGetValue(nameId, out ShaderParam? param))
            param.InitFloat(nameId, toVal, poolVal);
        else if (!MathfUtils.Approximately(toVal, poolVal))
            param = shaderParams[nameId] = ShaderParamManager.CreateFloat(this, nameId, toVal, poolVal);
        return param;
    }

    /// <summary>The parameter that tweens a property; the character owns it.</summary>
    public ShaderParam CreateInt(int nameId, int toVal, int poolVal)
    {
        if (!shaderParams.TryGetValue(nameId, out ShaderParam? param))
            return shaderParams[nameId] = ShaderParamManager.CreateInt(this, nameId, toVal, poolVal);
        param.InitInt(nameId, toVal, poolVal);
        return param;
    }

    /// <inheritdoc cref="CreateInt"/>
    public ShaderParam CreateColor(int nameId, Color toVal, Color poolVal)
    {
        if (!shaderParams.TryGetValue(nameId, out ShaderParam? param))
            return shaderParams[nameId] = ShaderParamManager.CreateColor(this, nameId, toVal, poolVal);
        param.InitColor(nameId, toVal, poolVal);
        return param;
    }

    /// <summary>Writes the values of the playing parameters to the current model.</summary>
    public void SetCurShaderParam()
    {
        foreach (ShaderParam param in shaderParams.Values)
        {
            if (param.playFlag)
                param.SetCurValue();
        }
    }

    /// <summary>Writes the parameters' resting values to the model that is about to be replaced.</summary>
    public void RevertOldAssemble()
    {
        foreach (ShaderParam param in shaderParams.Values)
            param.RevertOldAssemble();
    }

    /// <summary>Reverts and recycles all parameters. References to them are invalid afterwards.</summary>
    public void RecycleShaderParams()
    {
        foreach (ShaderParam param in shaderParams.Values)
            ShaderParamManager.Recycle(param);
        shaderParams.Clear();
    }

    private ActorAssemble? AssembleOf(bool oldRes) => oldRes ? mOldActorAssemble : mActorAssemble;
}
