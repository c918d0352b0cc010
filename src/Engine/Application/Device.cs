namespace Engine.Application;

/// <summary>The machine.</summary>
public static class Device
{
    /// <summary>A number of this installation that stays, also when the preferences are emptied.</summary>
    public static string Id => Facts.Id;
    /// <summary>The name that its owner gave it.</summary>
    public static string Name => Facts.Name;
    /// <summary>Its maker's name for it.</summary>
    public static string Model => Facts.Model;
    /// <summary>"Desktop".</summary>
    public static string Kind => "Desktop";
    /// <summary>The operating system with its version.</summary>
    public static string SystemText => Facts.SystemText;
    /// <summary>The processor's name.</summary>
    public static string ProcessorKind => Facts.Processor.Kind;
    /// <summary>The graphics card's name; empty without a drawing context.</summary>
    public static string GraphicsName => Facts.GraphicsName;
    /// <summary>The system's language, an English name without blanks: "German", "ChineseSimplified".</summary>
    public static string Language => Facts.Language;
    /// <summary>The battery, 0 to 1; -1 without one.</summary>
    public static float Battery => Facts.Battery;
    /// <summary>How the machine is connected.</summary>
    public static Reachability Reachability => Facts.Reachability;
    /// <summary>How many threads run at once.</summary>
    public static int ProcessorCount => Environment.ProcessorCount;
    /// <summary>The processor's speed; 0 when unknown.</summary>
    public static int ProcessorMegahertz => Facts.Processor.Megahertz;
    /// <summary>The machine's memory.</summary>
    public static int MemoryMegabytes => Facts.MemoryMegabytes;
    /// <summary>The graphics card's memory; 0 when unknown.</summary>
    public static int GraphicsMegabytes => Facts.GraphicsMegabytes;
    /// <summary>The shader version times ten; 0 without a drawing context.</summary>
    public static int ShaderLevel => Facts.ShaderLevel;

    private static DeviceFacts Facts => Module<DeviceFacts>.Current;
}

/// <summary>How the machine is connected.</summary>
public enum Reachability
{
    /// <summary>Not at all.</summary>
    None,
    /// <summary>By a phone network.</summary>
    Carrier,
    /// <summary>By cable or wireless.</summary>
    LocalNetwork,
}
