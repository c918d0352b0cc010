using Bench;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;

// dotnet run -c Release --project bench -- [--short] [--filter '*Scene*']
// --short measures each case a few times only: good for a ratio, not for the last percent.
// --stalls [--list] [--frames 10000] [--parts fight,crowd] runs StallBench instead, which measures the longest frames of a whole game.
// Each class gets a summary of its own: in a joined one, every ratio would refer to the first baseline of all.
if (args.Contains("--stalls"))
{
    StallBench.Run(int.Parse(Option("--frames") ?? "10000"), Option("--parts")?.Split(',') ?? [], args.Contains("--list"));
    return;
}

bool isShort = args.Contains("--short");
Job job = (isShort ? Job.ShortRun : Job.Default).WithId(isShort ? "Short" : "Full")
    .WithToolchain(new InProcessEmitToolchain(TimeSpan.FromMinutes(10), logOutput: false));
string[] rest = args.Where(argument => argument != "--short").ToArray();
BenchmarkSwitcher.FromAssembly(System.Reflection.Assembly.GetExecutingAssembly()).Run(
    rest.Contains("--filter") ? rest : [.. rest, "--filter", "*"],
    DefaultConfig.Instance.AddJob(job));

string? Option(string name) => Array.IndexOf(args, name) is >= 0 and var index ? args.ElementAtOrDefault(index + 1) : null;
