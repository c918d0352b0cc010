using Engine.Application;

namespace KXSDK.Common;

/// <summary>JSON by public fields, for serializable types.</summary>
public class KXJsonUtility : IKXJsonInterface
{
    public string ToJson<M>(M obj) => Json.Write(obj);

    public M? FromJson<M>(string json) => Json.Read<M>(json);
}
