using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>The game code's entry point for characters: rents them, takes them back and unloads what they no longer need.</summary>
public class ActorManager : Singleton<ActorManager>
{
    private Transform? actorRoot;

    /// <summary>"Character_Root", the default parent of actors. Created on first use and kept across scenes.</summary>
    public Transform rootTran => RootUtility.Root(ref actorRoot, "Character_Root");

    /// <summary>
    /// Rents a character and starts building it; see <see cref="ActorInstance.AddLoadedCallBack"/>. The caller places it and returns it
    /// with <see cref="RemoveInstance"/>. A fake one loads nothing until it is made real. Null when no holder can be made.
    /// </summary>
    public CharacterInstance? GetCharacterInstance(ActorResData? actorData, bool use_fake = false, Transform? root = null)
    {
        CharacterInstance? character = RentHolder(root);
        character?.Create(actorData, use_fake);
        return character;
    }

    /// <inheritdoc cref="GetCharacterInstance(ActorResData, bool, Transform)"/>
    public CharacterInstance? GetCharacterInstance(SimpleActorElementData? simpleActorElementData, bool use_fake = false, Transform? root = null)
    {
        CharacterInstance? character = RentHolder(root);
        character?.tran.LocalScale = Vector3.One;
        character?.Create(simpleActorElementData, use_fake);
        return character;
    }

    /// <summary>
    /// Clears an actor and pools it; the caller must drop its reference. Components and objects that were added to its holder are destroyed, but not
    /// what was attached with <see cref="ActorInstance.AttachingSth(Transform, int, Vector3)"/>.
    /// False for null and for an actor that is pooled already.
    /// </summary>
    public bool RemoveInstance(ActorInstance? actorInstance)
    {
        if (actorInstance == null || ComponentPool.Instance.IsCached(actorInstance))
            return false;
        actorInstance.ClearActorFx();
        actorInstance.Clear();
        PooledModel.Reset(actorInstance.root);
        actorInstance.root.Layer = LayerUtils.DefaultLayer;
        ComponentPool.Instance.Return(actorInstance);
        return true;
    }

    /// <summary>Moves an actor to the origin of <see cref="rootTran"/>.</summary>
    public void AddToRoot(ActorInstance? actorInstance)
    {
        if (actorInstance == null)
            return;
        actorInstance.tran.SetParent(rootTran, keepWorld: true);
        actorInstance.tran.LocalPosition = Vector3.Zero;
        actorInstance.tran.LocalRotation = Quaternion.Identity;
    }

    /// <summary>Unloads the skeletons, parts, materials, animations and models that no actor holds.</summary>
    public void ClearAllUseless()
    {
        ActorBoneRes.GetInstance().ClearAllUseless();
        ActorMeshRes.GetInstance().ClearAllUseless();
        ActorMatRes.GetInstance().ClearAllUseless();
        ActorAnimRes.GetInstance().ClearAllUseless();
        ActorSceneObjectRes.GetInstance().ClearAllUseless();
    }

    private CharacterInstance? RentHolder(Transform? parent)
    {
        CharacterInstance? character = ComponentPool.Instance.GetStageBehaviour<CharacterInstance>();
        if (character == null)
            return null;
        // Activated before it goes under a parent that may be inactive: a component that was never active gets no OnDestroyed to release its build.
        character.root.Active = true;
        character.tran.SetParent(parent.OrNull() ?? rootTran, keepWorld: true);
        character.tran.LocalRotation = Quaternion.Identity;
        return character;
    }
}
