using GAS.General;
using GAS.Runtime;

namespace GAS;

/// <summary>Tracks all enabled entities and ticks them once per engine frame.</summary>
public class GameplayAbilitySystem
{
    private static GameplayAbilitySystem? gas;

    private readonly GasHost host;

    // Abilities of destroyed entities, and when they forget their targets.
    private readonly Queue<(double Due, WeakReference<AbilityContainer> Abilities)> destroyed = new();

    // Stands still while the fight does, but never runs faster than Time, which projectiles may follow.
    private double now;

    static GameplayAbilitySystem() => App.Ended += static () => gas = null;

    private GameplayAbilitySystem()
    {
        GASTimer.InitStartTimestamp();
        var holder = new SceneObject("GAS Host");
        holder.KeepAcrossScenes();
        host = holder.Add<GasHost>();
    }

    /// <summary>The singleton, created on first use. Main thread only.</summary>
    public static GameplayAbilitySystem GAS => gas ??= new GameplayAbilitySystem();

    /// <summary>The registered entities, in order of registration.</summary>
    public List<AbilitySystemComponent> AbilitySystemComponents { get; } = new(32);

    /// <summary>The time scale for effects and timeline abilities.</summary>
    public float Speed { get; set; } = 1;

    public bool IsPaused => !host.Enabled;

    /// <summary>The seconds by which effects advance in this frame; 0 while <see cref="Speed"/> isn't a finite number.</summary>
    internal double ScaledDelta => float.IsFinite(Speed) ? (double)Time.Delta * Speed : 0;

    public void Register(AbilitySystemComponent abilitySystemComponent)
    {
        if (!AbilitySystemComponents.Contains(abilitySystemComponent))
            AbilitySystemComponents.Add(abilitySystemComponent);
    }

    public bool Unregister(AbilitySystemComponent abilitySystemComponent) => AbilitySystemComponents.Remove(abilitySystemComponent);

    /// <summary>Stops ticking entities. <see cref="GASTimer"/> is paused separately.</summary>
    public void Pause() => host.Enabled = false;

    public void Unpause() => host.Enabled = true;

    public void ClearComponents()
    {
        using (var all = new ScratchCopy<AbilitySystemComponent>(AbilitySystemComponents))
        {
            foreach (AbilitySystemComponent component in all)
                Callbacks.Run(static component => component.Disable(), component);
        }

        AbilitySystemComponents.Clear();
    }

    /// <summary>Ticks all entities. One that registers during the tick starts next frame; one that unregisters is still ticked this frame.</summary>
    public void Tick()
    {
        using var all = new ScratchCopy<AbilitySystemComponent>(AbilitySystemComponents);
        foreach (AbilitySystemComponent component in all)
            Callbacks.Run(static component => component.Tick(), component);
        now += Math.Min(Time.Delta, ScaledDelta);
        while (destroyed.TryPeek(out var next) && next.Due <= now)
        {
            destroyed.Dequeue();
            if (!next.Abilities.TryGetTarget(out AbilityContainer? abilities))
                continue;
            foreach (AbilitySpec spec in abilities.AbilitySpecs().Values)
                spec.ForgetTargets();
        }
    }

    /// <summary>The last projectiles of a destroyed entity may ask for their target for another minute. Pauses don't count.</summary>
    internal void ForgetTargetsLater(AbilityContainer abilities) => destroyed.Enqueue((now + 60, new(abilities)));
}
