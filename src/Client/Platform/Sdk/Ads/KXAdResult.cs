namespace KXSDK;

/// <summary>Why an advert failed.</summary>
public class KXAdResult(int code, string message)
{
    public int code = code;
    public string message = message;
}
