using Engine.Application;
using Package.Runtime.CommonUtils;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>The reply of the configuration service.</summary>
public sealed class ConfigResData
{
    private const string TAG = nameof(ConfigResData);

    public int code;
    public string? message;

    /// <summary>The configuration as raw JSON.</summary>
    public string? data;

    /// <summary>The unparsed reply.</summary>
    public string? sourceString;

    public ConfigResData(string? reply)
    {
        sourceString = reply;
        if (string.IsNullOrEmpty(reply))
        {
            CommonDataSDKLog.Error(TAG, "ConfigResData err : data is null!");
            return;
        }

        var json = new JsonParserEZ(reply);
        string? codeText = json["code"];
        if (string.IsNullOrEmpty(codeText))
        {
            CommonDataSDKLog.Error(TAG, "ConfigResData err : code is null");
            return;
        }

        if (!Json.TryReadWhole(codeText, out int number))
        {
            CommonDataSDKLog.Error(TAG, "ConfigResData err : code is " + codeText + "!");
            return;
        }

        code = number;

        if (json["message"] is { Length: > 0 } text)
            message = text;
        else
            CommonDataSDKLog.Error(TAG, "ConfigResData err : message is null");

        // The parser returns raw, unquoted text: a JSON null arrives as "null", and JSON inside a string as {\"key\":…}. Neither is a configuration.
        if (json["data"] is ['{', .., '}'] content && content.AsSpan(1).TrimStart() is ['"' or '}', ..])
        {
            data = content;
        }
        else
        {
            code = 0;
            CommonDataSDKLog.Error(TAG, "ConfigResData err : data is null");
        }
    }

    public bool Valid => code == 1;

    public override string ToString() => $"code: {code}, message: {message}, data: {data}, Valid: {Valid}";
}
