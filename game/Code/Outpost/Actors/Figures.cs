using Engine.Graphics;
using QUON.Common;

namespace Outpost;

/// <summary>Builds characters from the parts of the game's figure.</summary>
internal static class Figures
{
    /// <summary>The key of the skeleton and of the controller, and the folder of the clips.</summary>
    private const string Key = "figure";

    private static readonly int flagColor = Shader.Property("_FlagColor");

    public static ActorResData Describe(string body, string hair)
    {
        var look = new ActorResData { AnimContr = Key };
        look.SetActorBone(Key);
        look.AddData(EActorElementType.Actor_Body, body, colors: null, scale: 1);
        look.AddData(EActorElementType.Actor_Hair, hair, colors: null, scale: 1);
        return look;
    }

    public static string ClipKey(string clip) => $"{Key}/{clip}";

    /// <summary>Puts a weapon into the right hand. It survives changes of look, and goes back to its pool when it is detached.</summary>
    public static CharacterInstance Arm(this CharacterInstance character, string key)
    {
        CharacterInstance weapon = ActorManager.Instance.GetCharacterInstance(new SimpleActorElementData(key))!;
        character.AttachingSth((int)EStickBone.RightHand, weapon, Vector3.Zero, Vector3.Zero, autoRemoveActor: true);
        return weapon;
    }

    /// <summary>Fades the cloth to a colour, which also applies to later looks.</summary>
    public static void Dye(this CharacterInstance character, Color color, float seconds = 0)
    {
        ShaderParam dye = character.CreateColor(flagColor, color, Color.Clear);
        dye.PlayColor(seconds, dye.GetCurVColor());
    }
}
