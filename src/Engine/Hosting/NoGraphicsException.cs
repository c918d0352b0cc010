namespace Engine.Hosting;

/// <summary>Nothing can be drawn here; the message says in one sentence what to install.</summary>
internal sealed class NoGraphicsException(string message) : Exception(message);
