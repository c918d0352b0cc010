/*
 * Lets KXJsonManager choose between KXJsonUtility and KXJsonMapper by type.
 */
namespace KXSDK.Common;

/// <summary>A JSON serializer.</summary>
public interface IKXJsonInterface
{
    string ToJson<M>(M obj);

    M? FromJson<M>(string json);
}
