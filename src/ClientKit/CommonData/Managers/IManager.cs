namespace Plugins.ORVKCommonDataSDK;

/// <summary>A part of the SDK that lives until the SDK is destroyed.</summary>
public interface IManager
{
    Type GetType();

    void Init();

    void Destroy();
}
