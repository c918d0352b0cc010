namespace QUON.Common;

/// <summary>An actor that is built from parts or from one whole model.</summary>
public class CharacterInstance : ActorInstance
{
    public void SetMaterialFloat(int nameId, float val, bool oldRes) { }

    public void SetMaterialInt(int nameId, int val, bool oldRes) { }

    public void SetMaterialColor(int nameId, Color val, bool oldRes) { }
}
