using System.Security.Cryptography;
using System.Text;

namespace ClientKit;

/// <summary>The digests and signatures that the client-kit services check. Each SDK has its own front over it, with its own log.</summary>
internal sealed class Signatures(Action<string> logError)
{
    // As many digits from each end of the time as the services take.
    private const int TimeDigits = 4;

    /// <summary>The MD5 of a text as 32 small hexadecimal digits; null when it fails.</summary>
    public string? Digest(string? input)
    {
        try
        {
            return Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(input!)));
        }
        catch (Exception e)
        {
            logError("stringMD5 err:" + e);
            return null;
        }
    }

    /// <summary>For the requests that carry the service secret.</summary>
    public string? ForService(string? appId, long time, string? secret) => Digest(appId + time + secret);

    /// <summary>For the remote configuration.</summary>
    public string? ForConfiguration(string? appId, string? userId, string? time) => Digest(Digest(appId + userId) + time);

    /// <summary>Over application, time and user, each behind its label.</summary>
    public string? Labelled(string? appId, string? userId, long time) => Digest("appId" + appId + "time" + time + "userId" + userId);

    /// <summary>For requests in a user's name.</summary>
    public string? ForUser(string time, string? appId, string? userId)
    {
        string? head = Digest(time[..TimeDigits]), tail = Digest(time[^TimeDigits..]);
        return Digest(appId + userId + Digest(head + tail));
    }

    /// <summary>The digest of what is left of a stream; empty without one, null when reading fails.</summary>
    public string? Digest(Stream? stream, bool close)
    {
        if (stream == null)
        {
            logError("calculateMD5--fileStream not is Null!");
            return "";
        }

        try
        {
            return Convert.ToHexStringLower(MD5.HashData(stream));
        }
        catch (Exception e)
        {
            logError("Exception while getting digest" + e);
            return null;
        }
        finally
        {
            if (close)
                stream.Close();
        }
    }
}
