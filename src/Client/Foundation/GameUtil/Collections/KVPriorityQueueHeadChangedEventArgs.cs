/*
 * Carries a queue's head before and after a change; null means it was empty.
 */
namespace QUON.GameUtil.Collections;

public class KVPriorityQueueHeadChangedEventArgs<T>(T? oldFirstElement, T? newFirstElement) : EventArgs where T : class
{
    public T? OldFirstElement { get; } = oldFirstElement;

    public T? NewFirstElement { get; } = newFirstElement;
}
