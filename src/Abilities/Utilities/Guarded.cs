namespace GAS.Runtime;

/// <summary>Calls game code (cues, tasks) whose exception must not skip the steps that follow, such as removing a buff.</summary>
internal static class Guarded
{
    /// <summary>Logs what the call throws. Pass a static lambda: the state parameter avoids a closure.</summary>
    public static void Run<TState>(TState state, Action<TState> call)
    {
        try
        {
            call(state);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
