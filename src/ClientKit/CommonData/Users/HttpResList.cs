namespace Plugins.ORVKCommonDataSDK;

/// <summary>The reply of the user-detail service.</summary>
[Serializable]
public sealed class HttpResList
{
    public int code;
    public string? message;
    public Dictionary<string, UserInfo>? data;
    public string? sourceString;

    public bool Valid => code == 1;

    public void SetSourceString(string? text) => sourceString = text;

    /// <summary>Sets the message only; <paramref name="code"/> is ignored.</summary>
    public HttpResList SetError(int code, string? error)
    {
        message = error;
        return this;
    }

    public override string ToString() => $"code: {code}, message: {message}, data: {data}, Valid: {Valid}";
}
