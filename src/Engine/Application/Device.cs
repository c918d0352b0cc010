namespace Engine.Application;

/// <summary>Information about the hardware and the operating system. Read it on the main thread.</summary>
public static class Device
{
    /// <summary>A random id for this installation. It has its own file, so it survives clearing the preferences.</summary>
    public static string Id => Facts.Id;
    /// <summary>The machine's host name.</summary>
    public static string Name => Facts.Name;
    /// <summary>The hardware model; "Desktop" if unknown.</summary>
    public static string Model => Facts.Model;
    /// <summary>The device category; always "Desktop".</summary>
    public static string Kind => "Desktop";
    /// <summary>The operating system's name and version.</summary>
    public static string SystemText => Facts.SystemText;
    /// <summary>The processor's name.</summary>
    public static string ProcessorKind => Facts.Processor.Kind;
    /// <summary>The GPU's name; empty without an OpenGL context.</summary>
    public static string GraphicsName => Facts.GraphicsName;
    /// <summary>The system language as an English name without spaces: "German", "ChineseSimplified".</summary>
    public static string Language => Facts.Language;
    /// <summary>The battery charge from 0 to 1; -1 without a battery.</summary>
    public static float Battery => Facts.Battery;
    /// <summary>The kind of network connection, refreshed at most once a second.</summary>
    public static Reachability Reachability => Facts.Reachability;
    /// <summary>The number of logical processors.</summary>
    public static int ProcessorCount => Environment.ProcessorCount;
    /// <summary>The processor's clock speed; 0 if unknown.</summary>
    public static int ProcessorMegahertz => Facts.Processor.Megahertz;
    /// <summary>The physical memory available to the process.</summary>
    public static int MemoryMegabytes => Facts.MemoryMegabytes;
    /// <summary>The size of the GPU's memory; 0 if unknown.</summary>
    public static int GraphicsMegabytes => Facts.GraphicsMegabytes;
    /// <summary>The supported GLSL version times ten, such as 33; 0 without an OpenGL context.</summary>
    public static int ShaderLevel => Facts.ShaderLevel;

    private static DeviceFacts Facts => Module<DeviceFacts>.Current;
}

/// <summary>The kind of network connection.</summary>
public enum Reachability
{
    /// <summary>No network.</summary>
    None,
    /// <summary>A mobile data network.</summary>
    Carrier,
    /// <summary>A wired or wireless LAN.</summary>
    LocalNetwork,
}
