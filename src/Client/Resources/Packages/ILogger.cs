namespace BrennAsset;

/// <summary>Receives the log messages of the asset packages.</summary>
public interface ILogger
{
    void Log(string message);

    void Warning(string message);

    void Error(string message);

    void Exception(Exception exception);
}
