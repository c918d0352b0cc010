namespace Engine.Application;

/// <summary>Information about the hardware and the operating system. Read it on the main thread.</summary>
public static class Device
{
    /// <summary>A random id for this installation. It has its own file, so it survives clearing the preferences.</summary>
    public static string Id => State.Id;
    /// <summary>The machine's host name.</summary>
    public static string Name => State.Name;
    /// <summary>The hardware model; "Desktop" if unknown.</summary>
    public static string Model => State.Model;
    /// <summary>The device category; always "Desktop".</summary>
    public static string Kind => "Desktop";
    /// <summary>The operating system's name and version.</summary>
    public static string SystemText => State.SystemText;
    /// <summary>The processor's name.</summary>
    public static string ProcessorKind => State.Processor.Kind;
    /// <summary>The GPU's name; empty without an OpenGL context.</summary>
    public static string GraphicsName => State.GraphicsName;
    /// <summary>The system language as an English name without spaces: "German", "ChineseSimplified".</summary>
    public static string Language => State.Language;
    /// <summary>The battery charge from 0 to 1; -1 without a battery.</summary>
    public static float Battery => State.Battery;
    /// <summary>The kind of network connection, refreshed at most once a second.</summary>
    public static Reachability Reachability => State.Reachability;
    /// <summary>The number of logical processors.</summary>
    public static int ProcessorCount => Environment.ProcessorCount;
    /// <summary>The processor's clock speed; 0 if unknown.</summary>
    public static int ProcessorMegahertz => State.Processor.Megahertz;
    /// <summary>The physical memory available to the process.</summary>
    public static int MemoryMegabytes => State.MemoryMegabytes;
    /// <summary>The size of the GPU's memory; 0 if unknown.</summary>
    public static int GraphicsMegabytes => State.GraphicsMegabytes;
    /// <summary>The supported GLSL version times ten, such as 33; 0 without an OpenGL context.</summary>
    public static int ShaderLevel => State.ShaderLevel;

    private static DeviceInfo State => Module<DeviceInfo>.Current;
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
