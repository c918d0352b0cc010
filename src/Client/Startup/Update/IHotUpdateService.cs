namespace QUON.HotUpdate;

/// <summary>The steps of an update. A step invokes its callback on success, and shows a dialog instead on failure.</summary>
public interface IHotUpdateService
{
    void CheckVersion(Action<bool, string?>? callback);

    void UpdateCfgRes(Action<bool, string?>? callback);

    void ReCheckVersion();
}
