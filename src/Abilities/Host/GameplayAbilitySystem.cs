using GAS.General;
using GAS.Runtime;

namespace GAS;

/// <summary>Tracks all enabled entities and ticks them once per engine frame.</summary>
public class GameplayAbilitySystem
{
    private static GameplayAbilitySystem? gas;

    private readonly GasHost host;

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
                Guard(component, static component => component.Disable());
        }

        AbilitySystemComponents.Clear();
    }

    /// <summary>Ticks all entities. One that registers during the tick starts next frame; one that unregisters is still ticked this frame.</summary>
    public void Tick()
    {
        using var all = new ScratchCopy<AbilitySystemComponent>(AbilitySystemComponents);
        foreach (AbilitySystemComponent component in all)
            Guard(component, static component => component.Tick());
    }

    /// <summary>Logs an entity's exception, so that the remaining entities are still processed.</summary>
    private static void Guard(AbilitySystemComponent component, Action<AbilitySystemComponent> call)
    {
        try
        {
            call(component);
        }
        catch (Exception e)
        {
            Log.Exception(e, component);
        }
    }
}
