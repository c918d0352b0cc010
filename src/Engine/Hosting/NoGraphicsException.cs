namespace Engine.Hosting;

/// <summary>Thrown when a driver, library or font needed for rendering is missing. The message says what to install.</summary>
/// <param name="message">The problem and its remedy, without a final full stop.</param>
/// <param name="packages">The Debian packages that provide what is missing; the text names them only on Linux.</param>
internal sealed class NoGraphicsException(string message, string packages = "")
    : Exception(OperatingSystem.IsLinux() && packages.Length > 0 ? $"{message}. On Debian, run \"apt-get install {packages}\"." : message + ".");
