using System.Net;
using Engine.Application;

public static class UrlUtils
{
    /// <summary>The host of an HTTP or HTTPS URL. A bare domain or IP address is returned unchanged; anything else gives "".</summary>
    public static string ExtractBaseAddress(string? input)
    {
        if (string.IsNullOrEmpty(input))
            return "";
        try
        {
            if (Uri.TryCreate(input, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps))
                return uri.Host;
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }

        if (IPAddress.TryParse(input, out _))
            return input;
        bool isWeb = input.StartsWith("http://", StringComparison.Ordinal) || input.StartsWith("https://", StringComparison.Ordinal);
        return !isWeb && input.Contains('.') && Uri.CheckHostName(input) == UriHostNameType.Dns ? input : "";
    }
}
