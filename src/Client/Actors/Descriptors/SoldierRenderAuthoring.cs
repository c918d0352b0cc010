using Engine.Graphics;
using Engine.Scene;

namespace Quon.ECS;

/// <summary>Template data for the game code's entity conversion; the client does not read it.</summary>
public class SoldierRenderAuthoring : StageBehaviour
{
    public Material? ShadowMaterial;
}
