using Client.Tests.Actors;
using QUON.Common;

namespace Bench.Stall;

/// <summary>
/// 30 characters, 100 light entities and some 60 effects, of which each stays a few seconds. Now and then a stranger comes whose parts have to be loaded, and
/// are unloaded once it has left.
/// </summary>
internal sealed class Crowd : IGamePart
{
    private const int FramesPerStranger = 300;

    private readonly ActorResData look = Actors.Look;
    private readonly SimpleActorElementData stranger = new("soldier");
    private readonly Queue<CharacterInstance> characters = [];
    private readonly Queue<SimpleEntity> entities = [];
    private CharacterInstance? visitor;

    public Crowd() => Actors.DriveManagers();

    /// <summary>The files that the crowd is made of.</summary>
    public static IEnumerable<(string Path, byte[] Content)> Files => ActorContent.Files().Concat(ActorContent.Effects());

    public string Summary => $"{characters.Count(character => character.loadSuccessed)} characters, {entities.Count(entity => entity.IsReady())} light entities, "
        + $"{ParticleManager.Instance.GetParticleCount(EParticleType.Entity, ParticleManager.EParticleState.State_Real)} effects";

    public void Step(int frame)
    {
        var place = new Vector3(frame % 40, 0, frame % 23);
        if (frame % 6 == 0)
        {
            if (characters.Count == 30)
                ActorManager.Instance.RemoveInstance(characters.Dequeue());
            CharacterInstance character = ActorManager.Instance.GetCharacterInstance(look)!;
            character.tran.Position = place;
            character.PlayAnim("run");
            characters.Enqueue(character);
        }

        if (frame % 3 == 0)
        {
            if (entities.Count == 100)
                SimpleEntity.Destroy(entities.Dequeue());
            entities.Enqueue(SimpleEntity.Create("knight", place));
        }

        if (frame % 2 == 0)
        {
            ParticleInstance effect = ParticleManager.Instance.GetParticleInstance(frame % 4 == 0 ? "fire" : "spark", EParticleType.Entity, 0)!;
            effect.SetPosition(place);
            effect.Play();
            ParticleManager.Instance.AddCache(effect, 2, unFollow: false);
        }

        if (frame % FramesPerStranger == 0)
        {
            visitor = ActorManager.Instance.GetCharacterInstance(stranger);
        }
        else if (frame % FramesPerStranger == FramesPerStranger / 2)
        {
            ActorManager.Instance.RemoveInstance(visitor);
            ActorManager.Instance.ClearAllUseless();
        }
    }
}
