using Engine.Application;
using Engine.Hosting;
using Engine.Native;

namespace Engine.Tests.Native;

public sealed class NativeTests
{
    private sealed class Tools
    {
        public int Level = 3;
        private int count;

        public string F(int number) => "int " + number;
        public string F(string? text) => "text " + (text ?? "null");
        public int Sum(int[] numbers) => numbers.Sum();
        public int Count() => ++count;
        public long Wide(long number, float share) => (long)(number * share);
        public string? Nothing() => null;
        public void Fail() => throw new IOException("inside");

        public string? Ask(NativeProxy proxy, string method)
        {
            string? answer = "none";
            var thread = new Thread(() => answer = proxy.Invoke<string>(method, "x"));
            thread.Start();
            thread.Join();
            return answer;
        }
    }

    private sealed class Listener() : NativeProxy("maker.Listener")
    {
        public string Good(string text) => text + "!";
        public string Bad(string text) => throw new InvalidOperationException(text);
    }

    [Fact]
    public void Methods_are_found_by_name_and_arguments()
    {
        using var host = new HeadlessHost();
        NativeSide.Register("maker.Tools", () => new Tools());
        using NativeObject tools = NativeSide.Create("maker.Tools");
        Assert.Equal("int 1", tools.Call<string>("F", 1));
        Assert.Equal("text a", tools.Call<string>("F", "a"));
        Assert.Equal("text null", tools.Call<string>("F", (string?)null));
        Assert.Equal(6, tools.Call<int>("Sum", new[] { 1, 2, 3 }));
        Assert.Equal(5, tools.Call<long>("Wide", 10, 0.5f));
        Assert.Null(tools.Call<string>("Nothing"));
        Assert.Equal(3, tools.Field<int>("Level"));

        Assert.Contains("maker.Tools has no method f(String)", Assert.Throws<NativeException>(() => tools.Call<string>("f", "a")).Message);
        Assert.IsType<IOException>(Assert.Throws<NativeException>(() => tools.Call("Fail")).InnerException);
        Assert.Throws<NativeException>(() => tools.Call<int>("F", 1));
        Assert.Throws<NativeException>(() => NativeSide.Create("maker.Gone"));
    }

    [Fact]
    public void Dispose_spares_the_shared_class_handle_and_the_activity()
    {
        using var host = new HeadlessHost();
        NativeSide.Register("maker.Tools", () => new Tools());
        using (NativeObject first = NativeSide.Class("maker.Tools"))
            Assert.Equal(1, first.Call<int>("Count"));
        Assert.Equal(2, NativeSide.Class("maker.Tools").Call<int>("Count"));
        NativeSide.Activity = NativeSide.Create("maker.Tools");
        NativeSide.Activity.Dispose();
        Assert.Equal(1, NativeSide.Activity.Call<int>("Count"));
        NativeObject own = NativeSide.Create("maker.Tools");
        own.Dispose();
        Assert.Throws<NativeException>(() => own.Call<int>("Count"));
    }

    [Fact]
    public void A_proxy_runs_on_the_calling_thread_and_catches_exceptions()
    {
        using var host = new HeadlessHost();
        NativeSide.Register("maker.Tools", () => new Tools());
        NativeObject tools = NativeSide.Create("maker.Tools");
        TextWriter console = Console.Out;
        var output = new StringWriter();
        Console.SetOut(output);
        try
        {
            Assert.Equal("x!", tools.Call<string>("Ask", new Listener(), "Good"));
            Assert.Null(tools.Call<string>("Ask", new Listener(), "Bad"));
            Assert.Null(tools.Call<string>("Ask", new Listener(), "Missing"));
        }
        finally
        {
            Console.SetOut(console);
        }

        Assert.Contains("maker.Listener.Bad", output.ToString());
    }

    [Fact]
    public void A_crash_report_contains_the_preceding_errors()
    {
        using var host = new HeadlessHost();
        CrashReporter.Start("app-1");
        CrashReporter.SetDeviceId("device-1");
        Log.Info("all is well");
        Log.Error("first sign");
        string text = File.ReadAllText(CrashReporter.Report(new IOException("the end"))!);
        Assert.Contains("app-1", text);
        Assert.Contains("device-1", text);
        Assert.Contains("the end", text);
        Assert.Contains("first sign", text);
        Assert.DoesNotContain("all is well", text);
        Assert.StartsWith(Folders.Persistent, Directory.GetFiles(Folders.Persistent, "*.txt", SearchOption.AllDirectories)[0]);
    }
}
