namespace QUON.NewPool;

/// <summary>A plain object that takes part in being pooled.</summary>
public interface IPoolItem
{
    string PName { get; set; }

    void PDestruct();

    void PSetActive(bool value);

    void PSetArg(object?[]? args);
}
