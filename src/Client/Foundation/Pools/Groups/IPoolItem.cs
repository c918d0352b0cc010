namespace QUON.NewPool;

/// <summary>Lets a plain object receive the lifecycle calls of its <see cref="ObjectPool{T}"/>.</summary>
public interface IPoolItem
{
    string PName { get; set; }

    void PDestruct();

    void PSetActive(bool value);

    void PSetArg(object?[]? args);
}
