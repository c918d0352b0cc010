namespace Plugins.ORVKCommonDataSDK;

/// <summary>The reply of the destroyed-user service.</summary>
[Serializable]
public sealed class HttpResGetDestroyListResponce
{
    public int code;
    public string? message;
    public GetDestroyListResponce? data;
    public string? sourceString;

    public bool Valid => code == 1;

    public void SetSourceString(string? text) => sourceString = text;

    /// <summary>Sets the message only; <paramref name="code"/> is ignored.</summary>
    public HttpResGetDestroyListResponce SetError(int code, string? error)
    {
        message = error;
        return this;
    }

    public override string ToString() => $"code: {code}, message: {message}, data: {data}, Valid: {Valid}";
}

[Serializable]
public sealed class GetDestroyListResponce
{
    /// <summary>Marks by user id; 1 means destroyed.</summary>
    public Dictionary<string, int>? userList;
    public long currentSyncTime;
}
