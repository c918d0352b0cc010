using Engine.Application;

namespace KXSDK.Common;

/// <summary>Serializes public properties and fields, including dictionaries.</summary>
public class KXJsonMapper : IKXJsonInterface
{
    public string ToJson<M>(M obj) => Json.Write(obj, JsonStyle.Members);

    public M? FromJson<M>(string json) => Json.ReadReceived<M>(json, JsonStyle.Members);
}
