using Engine.Application;

namespace KXSDK.Common;

/// <summary>JSON by public properties and fields, dictionaries included.</summary>
public class KXJsonMapper : IKXJsonInterface
{
    public string ToJson<M>(M obj) => Json.Write(obj, JsonStyle.Members);

    public M? FromJson<M>(string json) => Json.Read<M>(json, JsonStyle.Members);
}
