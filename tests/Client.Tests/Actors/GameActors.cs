/*
 * Gives actor tests a running client and short ways to request, build and inspect actors. The
 * packages are built once and shared, while each instance starts its own host on them. The static
 * helpers work on the managers' singletons, so a host must be running first, though not
 * necessarily one from this class. Request and RequestItem return while loading may still go on;
 * Spawn, Change and SpawnEntity run the host until it has ended.
 */
using Client.Tests.Resources;
using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;

namespace Client.Tests.Actors;

/// <summary>A running client with the packages of <see cref="ActorContent"/>, its managers driven every frame and the game's hooks filled.</summary>
internal sealed class GameActors : IDisposable
{
    public const int Head = (int)EStickBone.Head;
    public const int Hand = (int)EStickBone.RightHand;

    // Built once for all tests: that takes longer than most of them.
    private static readonly Lazy<GamePackages> packages = new(BuildPackages);

    /// <summary>
    /// The hooks are static and stay set after Dispose. The creating hook uses only the key and
    /// ignores its other arguments.
    /// </summary>
    public GameActors(bool drawing = false)
    {
        Host = packages.Value.Start(drawing);
        EveryFrame(static () => MgrBase.UpdateAll(Time.Delta));
        Bridge_AOT.RemoveActorFxFunc = static _ => { };
        Bridge_AOT.CreateSimpleActorInstanceFunc = static (key, _, _, _, _) => Request(new SimpleActorElementData(key));
    }

    public HeadlessHost Host { get; }

    /// <summary>
    /// Warnings are not included, so a test that forbids them has to look at the entries itself.
    /// </summary>
    public string[] Errors => [.. Host.Entries.Where(entry => entry.Kind is LogKind.Error or LogKind.Exception).Select(entry => entry.Text)];

    /// <summary>The keys that some assembler holds, in all managers.</summary>
    public static string[] HeldKeys =>
    [
        .. ActorBoneRes.GetInstance().GetResTypes(),
        .. ActorMeshRes.GetInstance().GetResTypes(),
        .. ActorAnimRes.GetInstance().GetResTypes(),
        .. ActorSceneObjectRes.GetInstance().GetResTypes(),
    ];

    /// <summary>
    /// The controller stays "hero" whichever skeleton is asked for. A null mesh is still passed on
    /// for its slot.
    /// </summary>
    public static ActorResData Look(string? body = "slim", string? hair = null, string skeleton = "hero")
    {
        var look = new ActorResData { ActorBone = skeleton, AnimContr = "hero" };
        look.AddData(EActorElementType.Actor_Body, body, null, 1);
        look.AddData(EActorElementType.Actor_Hair, hair, null, 1);
        return look;
    }

    /// <summary>
    /// Picks the manager's overload by the look's runtime type. A look that is neither parts nor a
    /// SimpleActorElementData fails at the cast.
    /// </summary>
    public static CharacterInstance Request(ActorResDataBase look, bool fake = false, Transform? parent = null) => look is ActorResData parts
        ? ActorManager.Instance.GetCharacterInstance(parts, fake, parent)!
        : ActorManager.Instance.GetCharacterInstance((SimpleActorElementData)look, fake, parent)!;

    public static ItemInstance RequestItem(string key)
    {
        // Items come from the component pool, so the root is switched on before the item is told
        // what to load.
        ItemInstance item = ComponentPool.Instance.GetStageBehaviour<ItemInstance>()!;
        item.root.Active = true;
        item.Create(new ActorElementData(key, null, 1));
        return item;
    }

    /// <summary>The holder's child that is no actor or effect hanging on it.</summary>
    public static SceneObject ModelOf(ActorInstance actor) => Enumerable.Range(0, actor.tran.ChildCount).Select(i => actor.tran.Child(i).SceneObject)
        .First(child => child.Get<ActorInstance>() is null && child.Get<ParticleInstance>() is null);

    /// <summary>
    /// Works only on a character whose current assembler is a CharacterAssemble; another kind fails
    /// at the cast.
    /// </summary>
    public static SceneObject? PartOf(CharacterInstance character, EActorElementType slot) =>
        ((CharacterAssemble)character.mActorAssemble!).GetPartObj((int)slot);

    /// <summary>A float of the first renderer's property block; of a color, its red channel.</summary>
    public static float BlockValue(SceneObject model, string property)
    {
        var block = new PropertyBlock();
        // Inactive objects are searched too, so hidden models can be checked.
        model.GetBelow<Renderer>(inactive: true)!.ReadBlock(block);
        return block.GetFloat(property);
    }

    /// <summary>
    /// Compares the distance between the points, with a tolerance of a millimetre if units are
    /// metres.
    /// </summary>
    public static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True((expected - actual).Length() < 0.001f, $"Expected {expected}, got {actual}");

    public static void Unload()
    {
        ActorManager.Instance.ClearAllUseless();
        SimpleModelResLoaderMgr.GetInstance().ClearAllUseless();
    }

    /// <summary>
    /// Each call adds another driver, so actions add up instead of replacing each other. They end
    /// with the host's scene.
    /// </summary>
    public static void EveryFrame(Action action) => new SceneObject("Driver").Add<FrameDriver>().Action = action;

    /// <summary>Registers the effect "flame", one emitter.</summary>
    public static void AddFlame(bool loops = true)
    {
        // Inactive, so that the template itself doesn't emit in the scene; only its copies are
        // meant to run.
        var template = new SceneObject("flame") { Active = false };
        var emitter = template.Add<ParticleEmitter>();
        emitter.SharedMaterial = new Material(Shader.Find("Stage/Effect")!);
        (emitter.Duration, emitter.Lifetime, emitter.Rate) = (0.5f, 0.3f, 60);
        emitter.Loops = loops;
        ParticleResMgr.instance.AddTemplete("flame", template);
    }

    /// <summary>
    /// AddFlame has to come first, since this asks for the effect by its registered name.
    /// </summary>
    public static ParticleInstance RentFlame() => ParticleManager.Instance.GetParticleInstance("flame", EParticleType.Entity_LAST, 0)!;

    public CharacterInstance Spawn(ActorResDataBase look) => Built(Request(look));

    public CharacterInstance Built(CharacterInstance character)
    {
        // Waits for the end of loading, not for success; tests that care must check the result or
        // Errors.
        Host.WaitUntil(() => !ActorAssembleMgr.Instance.IsWaitLoading(character.mActorAssemble));
        return character;
    }

    public void Change(CharacterInstance character, ActorResDataBase look)
    {
        character.ChangeAllElement(look);
        Built(character);
    }

    public SimpleEntity SpawnEntity(string key, Vector3 position = default, float angle = 0)
    {
        // Set by the callback, and declared before Create so that it also works if the callback
        // runs during that call.
        bool hasEnded = false;
        SimpleEntity entity = SimpleEntity.Create(key, position, angle, LoadCallBack: _ => hasEnded = true);
        Host.WaitUntil(() => hasEnded);
        return entity;
    }

    /// <summary>
    /// The packages stay, because later tests start from them.
    /// </summary>
    public void Dispose() => Host.Dispose();

    private static GamePackages BuildPackages()
    {
        var built = new GamePackages();
        // No single test owns the shared packages, so they are removed when the process exits.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => built.Dispose();
        foreach (var (path, content) in ActorContent.Files())
            built.Add(path, content);
        built.Build();
        return built;
    }

    private sealed class FrameDriver : StageBehaviour
    {
        public Action? Action { get; set; }

        /// <summary>
        /// Action is set only after the component has been added, hence the null check.
        /// </summary>
        protected override void OnFrame() => Action?.Invoke();
    }
}
