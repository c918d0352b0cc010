/*
 * Measures a large sheet file that setup writes to a temporary path and opens through the manager.
 * Open repeats that step, while the lookups read rows from the opened sheet, either directly from
 * the database or through the manager.
 */
using BenchmarkDotNet.Attributes;
using Builder.Configuration;
using Engine.Hosting;
using QUON.Common.Config;
using QUON.Config;

namespace Bench;

/// <summary>A configuration sheet of 100,000 rows: opening the file, uncached lookups and cached lookups.</summary>
[MemoryDiagnoser]
public class ConfigurationBench
{
    private const int Rows = 100_000;

    private readonly string path = Path.GetTempFileName();
    private readonly BinarySheetConfigManager manager = new();
    private HeadlessHost host = null!;
    private int next;

    [GlobalSetup]
    public void Write()
    {
        host = new HeadlessHost();
        var rows = Enumerable.Range(0, Rows).ToDictionary(id => id, object (id) => new ConfHitEffect { id = id, audio_name = "hit" });
        using (FileStream file = File.Create(path))
            ConfigFileWriter.Write(file, "sheet_cfg.dat", new ConfigSheet("rows", ById: rows));
        manager.Init(path);
        // Makes the same request as CachedLookup, so that its row is already cached when measuring
        // starts.
        manager.GetEntitySheetById<ConfHitEffect>(7, "rows", showErrorIfNotExist: false);
    }

    [GlobalCleanup]
    public void End()
    {
        host.Dispose();
        File.Delete(path);
    }

    [Benchmark]
    public void Open() => manager.Init(path);

    /// <summary>
    /// The step of 7919 shares no factor with 100,000, so all rows are visited before one repeats.
    /// </summary>
    [Benchmark]
    public object? UncachedLookup() => SheetDatabase.Instance.GetSheetItem<ConfHitEffect>("rows", next = (next + 7919) % Rows);

    [Benchmark]
    public object? CachedLookup() => manager.GetEntitySheetById<ConfHitEffect>(7, "rows", showErrorIfNotExist: false);
}
