using Engine.Scene;
using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>An <see cref="ActorRes{T}"/> of any kind, as the assemblers use it.</summary>
internal interface IActorRes
{
    void LoadRes(string? key, ActorAssemble? assemble, EActorType actorType, Action<AssetRequest?>? fun, int priority);

    /// <summary>
    /// Whether <paramref name="request"/> is what loading the key returned; null matches a key that the packages don't know.
    /// The request's own key can't tell: it is shared, and carries the spelling of whichever caller came last.
    /// </summary>
    bool IsRequestOf(string key, AssetRequest? request);

    EngineObject? GetActorElement(string? key, bool isClone);

    bool AddCach(string? key, SceneObject? obj);

    /// <summary>Releases a hold that the assembler has already taken off its own record.</summary>
    void DropHold(string key, ActorAssemble assemble);
}
