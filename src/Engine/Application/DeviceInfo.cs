using System.Globalization;
using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using SDL;

namespace Engine.Application;

/// <summary>The state behind <see cref="Device"/>. Slow system queries run on first use and are cached.</summary>
internal sealed class DeviceInfo(string persistentFolder, string? language, Reachability? reachability)
{
    private const double ReachabilitySeconds = 1;

    private string? id, model;
    private (string Kind, int Megahertz)? processor;
    private double queriedAt = double.NegativeInfinity;
    private Reachability cachedReachability;

    public string Id => id ??= ReadId();

    public string Name { get; } = Environment.MachineName;

    public string Model => model ??= FirstLine("/sys/class/dmi/id/product_name") ?? "Desktop";

    public string SystemText => RuntimeInformation.OSDescription;

    // Captured at startup, because the client changes the current culture later.
    public string Language { get; } = language ?? LanguageOf(CultureInfo.CurrentUICulture);

    public (string Kind, int Megahertz) Processor => processor ??= ReadProcessor();

    public unsafe float Battery
    {
        get
        {
            int percent;
            SDL3.SDL_GetPowerInfo(null, &percent);
            return percent < 0 ? -1 : percent / 100f;
        }
    }

    public int MemoryMegabytes { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>Set when the OpenGL context is created.</summary>
    public string GraphicsName { get; set; } = "";
    public int GraphicsMegabytes { get; set; }
    public int ShaderLevel { get; set; }

    public Reachability? FixedReachability { get; set; } = reachability;

    public Reachability Reachability
    {
        get
        {
            if (FixedReachability is { } known)
                return known;
            double now = Clocks.Latest.Real;
            if (now - queriedAt < ReachabilitySeconds)
                return cachedReachability;
            queriedAt = now;
            try
            {
                cachedReachability = QueryReachability();
            }
            catch (NetworkInformationException e)
            {
                // Assume a network: its absence would end downloads, and a request finds out anyway.
                cachedReachability = Reachability.LocalNetwork;
                Log.Warning($"The system doesn't list its networks: {e.Message}");
            }

            return cachedReachability;
        }
    }

    internal static string LanguageOf(CultureInfo culture)
    {
        while (!culture.IsNeutralCulture && culture.Parent.Name.Length > 0)
            culture = culture.Parent;
        return culture.Name.Length == 0 ? "English" : string.Concat(culture.EnglishName.Where(char.IsLetter));
    }

    private static Reachability QueryReachability()
    {
        var best = Reachability.None;
        foreach (NetworkInterface network in NetworkInterface.GetAllNetworkInterfaces())
        {
            if (network.OperationalStatus != OperationalStatus.Up || network.NetworkInterfaceType == NetworkInterfaceType.Loopback)
                continue;
            if (network.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2)
                best = Reachability.Carrier;
            else
                return Reachability.LocalNetwork;
        }

        return best;
    }

    private string ReadId()
    {
        string path = persistentFolder + "/device.id";
        if (FirstLine(path) is { Length: > 0 } kept)
            return kept;
        string made = Guid.NewGuid().ToString("N");
        try
        {
            File.WriteAllText(path, made + "\n");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The device id can't be saved, and the next start will make another one: {e.Message}");
        }

        return made;
    }

    private static (string Kind, int Megahertz) ReadProcessor()
    {
        if (OperatingSystem.IsWindows())
        {
            using var key = Microsoft.Win32.Registry.LocalMachine.OpenSubKey(@"HARDWARE\DESCRIPTION\System\CentralProcessor\0");
            return (key?.GetValue("ProcessorNameString") as string ?? "", key?.GetValue("~MHz") as int? ?? 0);
        }

        string kind = RuntimeInformation.ProcessArchitecture.ToString();
        int megahertz = 0;
        if (!File.Exists("/proc/cpuinfo"))
            return (kind, megahertz);
        foreach (string line in File.ReadLines("/proc/cpuinfo"))
        {
            if (line.Length == 0)
                break;
            string value = line[(line.IndexOf(':') + 1)..].Trim();
            if (line.StartsWith("model name", StringComparison.Ordinal))
                kind = value;
            else if (line.StartsWith("cpu MHz", StringComparison.Ordinal) && double.TryParse(value, CultureInfo.InvariantCulture, out double speed))
                megahertz = (int)Math.Round(speed);
        }

        return (kind, megahertz);
    }

    private static string? FirstLine(string path)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            return File.ReadLines(path).FirstOrDefault()?.Trim();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }
}
