namespace KXSDK;

/// <summary>The error code and message of a failed ad.</summary>
public class KXAdResult(int code, string message)
{
    public int code = code;
    public string message = message;
}
