namespace Engine.Hosting;

/// <summary>Thrown when a driver, library or font needed for rendering is missing. The message says what to install.</summary>
internal sealed class NoGraphicsException(string message) : Exception(message);
