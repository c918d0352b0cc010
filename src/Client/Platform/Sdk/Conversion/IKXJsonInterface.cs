namespace KXSDK.Common;

/// <summary>A way to write and read JSON.</summary>
public interface IKXJsonInterface
{
    string ToJson<M>(M obj);

    M? FromJson<M>(string json);
}
