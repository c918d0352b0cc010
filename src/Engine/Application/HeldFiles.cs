namespace Engine.Application;

/// <summary>Replaces files that other programs may have open.</summary>
public static class HeldFiles
{
    private const int Tries = 30;
    private const int PauseMilliseconds = 50;

    /// <summary>
    /// Moves a file over the target. Windows refuses that while another program has one of the two open, as virus scanners do with new files for a moment.
    /// So it tries for 1.5 seconds before it throws.
    /// </summary>
    public static void Replace(string path, string target)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                File.Move(path, target, overwrite: true);
                return;
            }
            catch (Exception e) when (tries < Tries && File.Exists(path))
            {
                if (tries == 1)
                    Log.Info($"Waiting to replace {target}: {e.Message}");
                Thread.Sleep(PauseMilliseconds);
            }
        }
    }
}
