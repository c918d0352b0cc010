/*
 * Sums the frame times since its start and succeeds on the first update where the sum exceeds five
 * seconds.
 */
using Engine.Application;

namespace QUON.Common;

/// <summary>An example: succeeds after five seconds.</summary>
public class TestExampleOperation : AsyncOperationBase
{
    private float time;

    internal override void InternalOnStart()
    {
        Log.Info("TestExampleOperation::InternalOnStart");
        time = 0;
    }

    internal override void InternalOnUpdate()
    {
        time += Time.Delta;
        // OperationSystem checks the status right after this update, so callbacks run in the same
        // frame.
        if (time > 5)
            Status = EOperationStatus.Succeed;
        Log.Info($"TestExampleOperation::InternalOnUpdate,{time}");
    }
}
