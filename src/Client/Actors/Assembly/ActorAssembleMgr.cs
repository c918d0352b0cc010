using Engine.Application;
using QUON.Common;

namespace QUON.Resource;

/// <summary>Queues assemblers while they load and completes them in limited passes, so that a burst of builds is spread over frames.</summary>
public class ActorAssembleMgr : Singleton<ActorAssembleMgr>
{
    private const int DefaultBuildLimit = 50;
    private const float PassInterval = 0.05f;

    /// <summary>The limit of builds completed per pass, and of light models instantiated per frame.</summary>
    public static int s_frame_instant_cnt = DefaultBuildLimit;

    private readonly List<ActorAssemble> queue = [];
    private readonly List<ActorAssemble> passSnapshot = [];
    private float timeToNextPass = PassInterval;

    static ActorAssembleMgr() => App.Ended += static () => s_frame_instant_cnt = DefaultBuildLimit;

    /// <summary>A new, queued assembler, to be released with <see cref="RemoveActorCreator"/>. Null for <see cref="EAssembleType.None"/>.</summary>
    public ActorAssemble? GetIncRes(EAssembleType assembleType, int priority = 0)
    {
        ActorAssemble? assemble = assembleType switch
        {
            EAssembleType.Character => new CharacterAssemble(),
            EAssembleType.SimpleCharacter => new SimpleCharacterAssemble(),
            EAssembleType.Item => new ItemAssemble(),
            _ => null,
        };
        if (assemble is null)
            return null;
        assemble.resPriority = priority;
        AddActorAssemble(assemble);
        return assemble;
    }

    /// <summary>Queues an assembler behind those of equal or higher priority. Priority 0 always goes last.</summary>
    public void AddActorAssemble(ActorAssemble assemble)
    {
        int index = assemble.resPriority == 0 ? queue.Count : 0;
        while (index < queue.Count && queue[index].resPriority >= assemble.resPriority)
            index++;
        queue.Insert(index, assemble);
    }

    /// <summary>Queues an assembler unless it is queued already.</summary>
    public void AddActorCreator(ActorAssemble? assemble)
    {
        if (assemble is not null && !queue.Contains(assemble))
            AddActorAssemble(assemble);
    }

    /// <summary>Removes an assembler from the queue and clears it, which releases its model and resources.</summary>
    public void RemoveActorCreator(ActorAssemble? assemble)
    {
        if (assemble is null)
            return;
        queue.Remove(assemble);
        assemble.Clear();
    }

    public bool IsWaitLoading(ActorAssemble? assemble) => assemble is not null && queue.Contains(assemble);

    protected override void OnInit()
    {
        SimplePool pools = SimplePool.GetInstance();
        pools.Register<ActorElement>(null, null, 120, clearWhenChangeScene: false);
        pools.Register<CharacterAssemble>(null, null, 40, clearWhenChangeScene: false);
        pools.Register<SimpleCharacterAssemble>(null, null, 40, clearWhenChangeScene: false);
        pools.Register<ItemAssemble>(null, null, 40, clearWhenChangeScene: false);
    }

    public override void OnUpdate(float deltaTime)
    {
        timeToNextPass -= Time.Delta;
        if (timeToNextPass > 0)
            return;
        timeToNextPass = PassInterval;

        // Completions run game callbacks that change the queue. What they add waits for the next pass.
        passSnapshot.AddRange(queue);
        int completed = 0;
        foreach (ActorAssemble assemble in passSnapshot)
        {
            if (!assemble.isDone || !queue.Remove(assemble))
                continue;
            Callbacks.Run(static done => done.OnResouceComplete(), assemble);
            if (++completed >= s_frame_instant_cnt)
                break;
        }

        passSnapshot.Clear();
    }
}
