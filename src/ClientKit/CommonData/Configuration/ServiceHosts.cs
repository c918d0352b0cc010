using System.Collections.Concurrent;
using Engine.Application;

namespace ClientKit;

/// <summary>The base URLs of the services, without a trailing slash. "First" hosts serve domain type 0, "Second" hosts domain type 1.</summary>
internal static class ServiceHosts
{
    private static readonly ConcurrentDictionary<string, bool> reportedSettings = [];

    static ServiceHosts() => App.Ended += reportedSettings.Clear;

    /// <summary>The development host, shared by both domain types.</summary>
    public static string Development => Host("Development", "https://dev.kit.quon.example");

    public static string FirstContent => Host("FirstContent", "https://content.kit.quon.example");

    public static string SecondContent => Host("SecondContent", "https://content.kit2.quon.example");

    /// <summary>The host for a domain type (0, 1) and a server type: 0 development, 1 test, 2 alpha, 3 production.</summary>
    public static string Service(int domainType, int serverType) => (domainType, serverType) switch
    {
        (0, 1) => Host("FirstTest", "https://test.kit.quon.example"),
        (0, 2) => Host("FirstAlpha", "https://alpha.kit.quon.example"),
        (0, 3) => Host("FirstProduction", "https://kit.quon.example"),
        (1, 1) => Host("SecondTest", "https://test.kit2.quon.example"),
        (1, 2) => Host("SecondAlpha", "https://alpha.kit2.quon.example"),
        (1, 3) => Host("SecondProduction", "https://kit2.quon.example"),
        _ => Development,
    };

    // "Kit.Host" puts all services on one host, as on a developer's own machine.
    private static string Host(string name, string fallback) => Origin("Kit.Host." + name) ?? Origin("Kit.Host") ?? fallback;

    /// <summary>The origin that a setting names, HTTPS for a bare host; null when the setting is empty or invalid.</summary>
    private static string? Origin(string setting)
    {
        string value = Settings.Text(setting).Trim();
        if (value.Length == 0)
            return null;
        bool hasScheme = value.Contains("://", StringComparison.Ordinal);
        string url = (hasScheme ? value : "https://" + value).TrimEnd('/');
        // A bare host has no path; otherwise the typo "https:/kit.example" would pass as the host "https".
        if (Uri.TryCreate(url, UriKind.Absolute, out Uri? uri) && uri is { Scheme: "http" or "https", Query: "", Fragment: "" }
            && (hasScheme || uri.AbsolutePath == "/"))
            return uri.Scheme + url[uri.Scheme.Length..];
        if (reportedSettings.TryAdd(setting, value: true))
            Log.Error($"The setting {setting} is ignored: \"{Secrets.Mask(value)}\" is neither a host name nor an HTTP or HTTPS URL.");
        return null;
    }
}
