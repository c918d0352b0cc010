using System.Globalization;
using Engine.Application;
using Open.Tools;

namespace Desktop.Native;

/// <summary>Network, memory and disk information from the operating system.</summary>
internal static class Machine
{
    /// <summary>The current <see cref="KXNetWorkType"/> as an integer.</summary>
    public static int NetworkType => (int)(Device.Reachability switch
    {
        Reachability.Carrier => KXNetWorkType.Mobile,
        Reachability.LocalNetwork => KXNetWorkType.WiFi,
        _ => KXNetWorkType.None,
    });

    /// <summary>Total memory in bytes.</summary>
    public static long Memory => GC.GetGCMemoryInfo().TotalAvailableMemoryBytes;

    /// <summary>Available memory in bytes.</summary>
    public static long FreeMemory
    {
        get
        {
            const string path = "/proc/meminfo", name = "MemAvailable:";
            if (File.Exists(path) && File.ReadLines(path).FirstOrDefault(line => line.StartsWith(name, StringComparison.Ordinal)) is { } line)
                return long.Parse(line.AsSpan(name.Length).Trim().TrimEnd(" kB"), CultureInfo.InvariantCulture) << 10;
            GCMemoryInfo memory = GC.GetGCMemoryInfo();
            return memory.TotalAvailableMemoryBytes - memory.MemoryLoadBytes;
        }
    }

    /// <summary>Returns the free bytes on the drive that holds a folder. Creates the folder if necessary.</summary>
    public static long FreeBytes(string folder)
    {
        Directory.CreateDirectory(folder);
        return new DriveInfo(folder).AvailableFreeSpace;
    }
}
