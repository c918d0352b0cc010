using System.Security.Cryptography;
using System.Text;

namespace ClientKit;

/// <summary>Computes the hashes and signatures that the services verify. Each SDK's EncryptHelper wraps an instance that logs to that SDK's log.</summary>
internal sealed class Signatures(Action<string> logError)
{
    // The user signature hashes this many digits from each end of the timestamp.
    private const int TimeDigits = 4;

    /// <summary>The MD5 of a UTF-8 string in lowercase hex. Null input is logged and gives null.</summary>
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

    /// <summary>Signs a request with the API secret.</summary>
    public string? ForService(string? appId, long time, string? secret) => Digest(appId + time + secret);

    /// <summary>Signs the configuration request and the gateway login, which don't use the API secret.</summary>
    public string? ForConfiguration(string? appId, string? userId, string? time) => Digest(Digest(appId + userId) + time);

    /// <summary>Signs the app id, time and user id, each prefixed with its name.</summary>
    public string? Labelled(string? appId, string? userId, long time) => Digest("appId" + appId + "time" + time + "userId" + userId);

    /// <summary>Signs a request made on behalf of a user. Throws if <paramref name="time"/> has fewer than four digits.</summary>
    public string? ForUser(string time, string? appId, string? userId)
    {
        string? head = Digest(time[..TimeDigits]), tail = Digest(time[^TimeDigits..]);
        return Digest(appId + userId + Digest(head + tail));
    }

    /// <summary>The MD5 of a stream from its current position; an empty string for a null stream, null if reading fails.</summary>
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
