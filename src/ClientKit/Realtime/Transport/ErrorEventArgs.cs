namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Something failed on the connection.</summary>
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
