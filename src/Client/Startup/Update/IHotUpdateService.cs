namespace QUON.HotUpdate;

/// <summary>The long steps of an update. A callback comes when a step is done; a step that fails ends in a dialog instead.</summary>
public interface IHotUpdateService
{
    void CheckVersion(Action<bool, string?>? callback);

    void UpdateCfgRes(Action<bool, string?>? callback);

    void ReCheckVersion();
}
