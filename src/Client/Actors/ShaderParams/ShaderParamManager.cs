namespace QUON.Common;

/// <summary>Creates and pools <see cref="ShaderParam"/> objects. Whatever is created here goes back through <see cref="Recycle"/>.</summary>
public class ShaderParamManager : SingletonBase<ShaderParamManager>
{
    private readonly CommonCounter<EShaderParamType, ShaderParam> cacheCounter = new();

    public static ShaderParam CreateFloat(CharacterInstance? character, int nameId, float toVal, float poolVal)
    {
        ShaderParam param = Rent(EShaderParamType.Float, character);
        param.InitFloat(nameId, toVal, poolVal);
        return param;
    }

    public static ShaderParam CreateInt(CharacterInstance? character, int nameId, int toVal, int poolVal)
    {
        ShaderParam param = Rent(EShaderParamType.Int, character);
        param.InitInt(nameId, toVal, poolVal);
        return param;
    }

    public static ShaderParam CreateColor(CharacterInstance? character, int nameId, Color toVal, Color poolVal)
    {
        ShaderParam param = Rent(EShaderParamType.Color, character);
        param.InitColor(nameId, toVal, poolVal);
        return param;
    }

    /// <summary>A new parameter, or null for an unknown type.</summary>
    public static ShaderParam? Creator(EShaderParamType paramType) => paramType switch
    {
        EShaderParamType.Float => new FloatShaderParam { paramType = paramType },
        EShaderParamType.Int => new IntShaderParam { paramType = paramType },
        EShaderParamType.Color => new ColorShaderParam { paramType = paramType },
        _ => null,
    };

    /// <summary>Restores the pool value on the character and keeps the parameter for reuse.</summary>
    public static void Recycle(ShaderParam? shaderParam)
    {
        if (shaderParam == null)
            return;
        shaderParam.ToPool();
        // ToPool leaves an idle parameter alone, and the next owner must not inherit the flag.
        shaderParam.autoRevert = false;
        shaderParam.character = null;
        GetInstance().cacheCounter.AddValue(shaderParam.paramType, shaderParam);
    }

    private static ShaderParam Rent(EShaderParamType type, CharacterInstance? character)
    {
        ShaderParam param = GetInstance().cacheCounter.PopupValue(type) ?? Creator(type)!;
        param.character = character;
        return param;
    }
}
