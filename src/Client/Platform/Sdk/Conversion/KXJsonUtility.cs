using Engine.Application;

namespace KXSDK.Common;

/// <summary>Serializes the public fields of [Serializable] types.</summary>
public class KXJsonUtility : IKXJsonInterface
{
    public string ToJson<M>(M obj) => Json.Write(obj);

    public M? FromJson<M>(string json) => Json.ReadReceived<M>(json);
}
