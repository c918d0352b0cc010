/*
 * Polls the registered atlases each frame, and each reloads its icons if needed; an atlas
 * registers in its constructor and unregisters in Dispose.
 */
using Engine.Application;

namespace QUON.Common.IconAtlas;

/// <summary>Checks in every frame whether an icon atlas's render target has lost its contents.</summary>
public class AtlasChecker : StageBehaviourSingle<AtlasChecker>
{
    private readonly List<RenderTextureAtlas> atlases = [];

    public void Register(RenderTextureAtlas? atlas)
    {
        if (App.IsPlaying && atlas != null)
            atlases.Add(atlas);
    }

    public void Unregister(RenderTextureAtlas atlas) => atlases.Remove(atlas);

    protected override void OnUpdate(float deltaTime)
    {
        // Indexing tolerates loader callbacks that register another atlas mid-loop, where foreach
        // would throw.
        for (int i = 0; i < atlases.Count; i++)
        {
            // Caught per atlas, so one failure doesn't stop the rest.
            try
            {
                atlases[i].CheckRenderTexture();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
