namespace Plugins.ORVKCommonDataSDK;

/// <summary>A manager that is destroyed together with the SDK.</summary>
public interface IManager
{
    Type GetType();

    void Init();

    void Destroy();
}
