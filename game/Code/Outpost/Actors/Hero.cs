using Engine.Application;
using Engine.Graphics;
using QUON.Common;
using QUON.Resource;
using SlotAnimUtil;
using varn;

namespace Outpost;

/// <summary>A character that runs in a circle while its look changes. Its clips are loaded on demand into animation slots.</summary>
internal sealed class Hero : IDisposable
{
    private const string Idle = "idle", Run = "run", Death = "death";

    /// <summary>The speed at which the run clip moves its feet over the ground.</summary>
    private const float RunSpeed = 2.6f;

    private const float Radius = 1.9f, FadeSeconds = 0.15f, DissolveSeconds = 1.2f;

    private static readonly string[] bodies = ["knight", "mage"], hairs = ["hair", "helmet", "hat"], weapons = ["sword", "staff"];
    private static readonly Color[] colors = [Look.Rgb(0xD8434E), Look.Rgb(0x2FA36B), Look.Rgb(0x8E5BD9), Look.Rgb(0xF08A2C), Look.Rgb(0x3B6FD1)];
    private static readonly int dissolve = Shader.Property("_Dissolve");

    private readonly CharacterInstance character;
    private readonly HashSet<string> heldClips = [];
    private CharacterInstance weapon;
    private ParticleInstance? flame;
    private string clip = Run;
    private int bodyIndex, hairIndex, weaponIndex, colorIndex;
    private float angle = 200;
    private bool isDissolved;

    public Hero(Transform parent)
    {
        character = ActorManager.Instance.GetCharacterInstance(CurrentLook(), root: parent)!;
        UseSlotAnimation();
        character.Dye(colors[colorIndex]);
        weapon = character.Arm(weapons[weaponIndex]);
    }

    public static string[] Clips { get; } = [Idle, Run, "attack", "cast", "cheer", Death];

    public bool HasFailed => character.loadFailed;

    /// <summary>The clip that is playing and its slot; null while it loads.</summary>
    public AnimationInfo? Playing => Slots?.GetCurrentAnimation().info is { state: not null } info ? info : null;

    private SlotAnimControl? Slots => character.mActorAssemble?.SlotAnimatorControl;

    public void NextBody() => ChangeLook(ref bodyIndex, bodies.Length);

    public void NextHair() => ChangeLook(ref hairIndex, hairs.Length);

    public void NextColor() => character.Dye(colors[++colorIndex % colors.Length], seconds: 0.5f);

    public void NextWeapon()
    {
        character.UnAttachSth(weapon);
        weapon = character.Arm(weapons[++weaponIndex % weapons.Length]);
        Dissolve(weapon, seconds: 0);
    }

    public void ToggleFlame()
    {
        if (flame != null)
        {
            PutOutFlame();
            return;
        }

        flame = ParticleManager.Instance.GetParticleInstance("flames", EParticleType.Entity_LAST, 0)!;
        character.AttachingSth(flame.rootTran, (int)EStickBone.LeftHand, Vector3.Zero);
        ShowFlame();
    }

    public void ToggleDissolve()
    {
        isDissolved = !isDissolved;
        Dissolve(character, DissolveSeconds);
        Dissolve(weapon, DissolveSeconds);
        ShowFlame();
    }

    public void Play(string name)
    {
        clip = name;
        if (Slots is not { } slots)
            return;
        slots.PlayAnimation(new(name, FadeSeconds, speed: 1, restart: true, playLastFrame: false, onEnd: null));
        if (heldClips.Add(name))
            LoadClip(name, slots.OnLoadAnimationComplete);
    }

    public void Update()
    {
        if (clip is not (Idle or Run or Death) && Playing?.name == clip && !Slots!.IsPlaying(clip, loopTimes: 0))
            Play(Idle);
        if (clip == Run)
            angle += float.RadiansToDegrees(RunSpeed / Radius) * Time.Delta;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
        character.tran.LocalPosition = new Vector3(sin, 0, cos) * Radius;
        // Along the circle while running, otherwise towards the viewer.
        Quaternion facing = Rotations.FromEuler(new(0, clip == Run ? angle + 90 : 145, 0));
        character.AngleRotation(facing, MathF.Exp(-12 * Time.Delta));
    }

    public void Dispose()
    {
        PutOutFlame();
        ActorManager.Instance.RemoveInstance(character);
    }

    private ActorResData CurrentLook()
    {
        ActorResData look = Figures.Describe(bodies[bodyIndex], hairs[hairIndex]);
        // The new model starts in this clip if it is loaded already, instead of in its rest pose.
        look.Animations = [clip];
        return look;
    }

    private void ChangeLook(ref int index, int count)
    {
        index = (index + 1) % count;
        character.ChangeAllElement(CurrentLook());
        UseSlotAnimation();
    }

    private void UseSlotAnimation()
    {
        character.mActorAssemble!.m_IsUseDynamicAnim = true;
        heldClips.Clear();
        LoadClip(clip, loaded: null);
        character.AddLoadedCallBack(() => Play(clip));
    }

    /// <summary>The clip stays held until the current look is released.</summary>
    private void LoadClip(string name, Action<AssetRequest?>? loaded) =>
        ActorAnimRes.GetInstance().LoadRes(Figures.ClipKey(name), character.mActorAssemble, EActorType.Character_Type, loaded, priority: 0);

    private void Dissolve(CharacterInstance actor, float seconds)
    {
        if (actor.CreateFloat(dissolve, isDissolved ? 1 : 0, poolVal: 0) is { } amount)
            amount.PlayFloat(seconds, amount.GetCurVFloat());
    }

    // Particles don't use the dissolve shader.
    private void ShowFlame()
    {
        if (flame == null)
            return;
        if (isDissolved)
            flame.Stop(dealAnimator: false);
        else
            flame.Play();
    }

    private void PutOutFlame()
    {
        if (flame != null)
            character.UnAttachSth(flame.rootTran);
        ParticleManager.Instance.AddCache(flame);
        flame = null;
    }
}
