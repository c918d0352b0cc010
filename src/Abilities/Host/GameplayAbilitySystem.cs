using GAS.General;
using GAS.Runtime;

namespace GAS;

/// <summary>Knows all entities and ticks them once in each engine frame.</summary>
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

    /// <summary>The one of this program, made when it is first asked for.</summary>
    public static GameplayAbilitySystem GAS => gas ??= new GameplayAbilitySystem();

    /// <summary>In order of registration.</summary>
    public List<AbilitySystemComponent> AbilitySystemComponents { get; } = new(32);

    /// <summary>How fast effects and timeline abilities run.</summary>
    public float Speed { get; set; } = 1;

    public bool IsPaused => !host.Enabled;

    public void Register(AbilitySystemComponent abilitySystemComponent)
    {
        if (!AbilitySystemComponents.Contains(abilitySystemComponent))
            AbilitySystemComponents.Add(abilitySystemComponent);
    }

    public bool Unregister(AbilitySystemComponent abilitySystemComponent) => AbilitySystemComponents.Remove(abilitySystemComponent);

    /// <summary>Stops the ticks; the clock of <see cref="GASTimer"/> has a pause of its own.</summary>
    public void Pause() => host.Enabled = false;

    public void Unpause() => host.Enabled = true;

    public void ClearComponents()
    {
        using (var all = new Walk<AbilitySystemComponent>(AbilitySystemComponents))
        {
            foreach (AbilitySystemComponent component in all)
                Guard(component, static component => component.Disable());
        }

        AbilitySystemComponents.Clear();
    }

    /// <summary>An entity that comes meanwhile is ticked from the next frame on; one that leaves is still ticked in this one.</summary>
    public void Tick()
    {
        using var all = new Walk<AbilitySystemComponent>(AbilitySystemComponents);
        foreach (AbilitySystemComponent component in all)
            Guard(component, static component => component.Tick());
    }

    /// <summary>An error in one entity must not keep the others from their turn.</summary>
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
