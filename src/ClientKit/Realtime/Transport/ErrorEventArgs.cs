namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Describes a failed connect, send or receive.</summary>
public class ErrorEventArgs : EventArgs
{
    public ErrorEventArgs(string message)
        : this(message, null)
    {
    }

    public ErrorEventArgs(string message, Exception? exception)
    {
        Message = message;
        Exception = exception;
    }

    public Exception? Exception { get; }
    public string Message { get; }
}
