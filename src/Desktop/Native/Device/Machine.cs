using System.Globalization;
using Engine.Application;
using Open.Tools;

namespace Desktop.Native;

/// <summary>Figures that the system tells.</summary>
internal static class Machine
{
    /// <summary>A number of <see cref="KXNetWorkType"/>.</summary>
    public static int NetworkType => (int)(Device.Reachability switch
    {
        Reachability.Carrier => KXNetWorkType.Mobile,
        Reachability.LocalNetwork => KXNetWorkType.WiFi,
        _ => KXNetWorkType.None,
    });

    /// <summary>In bytes.</summary>
    public static long Memory => GC.GetGCMemoryInfo().TotalAvailableMemoryBytes;

    /// <summary>In bytes, what programs can still take.</summary>
    public static long FreeMemory
    {
        get
        {
            const string facts = "/proc/meminfo", name = "MemAvailable:";
            if (File.Exists(facts) && File.ReadLines(facts).FirstOrDefault(line => line.StartsWith(name, StringComparison.Ordinal)) is { } line)
                return long.Parse(line.AsSpan(name.Length).Trim().TrimEnd(" kB"), CultureInfo.InvariantCulture) << 10;
            GCMemoryInfo memory = GC.GetGCMemoryInfo();
            return memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes;
        }
    }

    /// <summary>What is free on the drive of a folder.</summary>
    public static long FreeBytes(string folder)
    {
        Directory.CreateDirectory(folder);
        return new DriveInfo(folder).AvailableFreeSpace;
    }
}
