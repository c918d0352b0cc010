namespace Plugins.ORVKCommonDataSDK;

/// <summary>A singleton that can be dropped even if its own clean-up has failed.</summary>
internal interface IDroppable
{
    void SetDrity();
}
