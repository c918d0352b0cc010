using System.Diagnostics;

namespace Play;

/// <summary>Writes the client's whole output to a log file, and passes on to the console only what a person needs to see.</summary>
internal sealed class ClientConsole(string logPath) : IDisposable
{
    private static readonly string[] problemPrefixes = ["Warning: ", "Error: ", "Assert: ", "Exception: "];

    // Two starts at once may share the file.
    private readonly TextWriter log = TextWriter.Synchronized(
        new StreamWriter(new FileStream(logPath, FileMode.Create, FileAccess.Write, FileShare.ReadWrite)) { AutoFlush = true });

    /// <summary>Returns when the client, and every client with which it has replaced itself, has ended.</summary>
    public void Follow(Process client)
    {
        Task errors = Task.Factory.StartNew(() => Follow(client.StandardError, Console.Error), TaskCreationOptions.LongRunning);
        Follow(client.StandardOutput, Console.Out);
        errors.Wait();
        client.WaitForExit();
    }

    public void Dispose() => log.Dispose();

    private void Follow(StreamReader output, TextWriter console)
    {
        // An entry can have several lines; only its first one names its kind.
        bool isShown = true;
        while (output.ReadLine() is { } line)
        {
            log.WriteLine(line);
            if (line.StartsWith("Info: "))
                isShown = false;
            else if (problemPrefixes.Any(line.StartsWith))
                isShown = true;
            if (isShown || line.StartsWith("The player is asked: "))
                console.WriteLine(line);
        }
    }
}
