using System.Globalization;
using System.Text;
using Engine.Application;
using Engine.Scene;
using QUON.Common;

public static class ClientCommon
{
    private static StringBuilder? builder;

    static ClientCommon() => App.Ended += static () => builder = null;

    /// <summary>A shared scratch builder for the main thread. Clear it before use, and don't hold it across calls that may use it.</summary>
    public static StringBuilder tempStrBuilder => builder ??= new StringBuilder();

    /// <summary>Formats a byte count as "1023B", "1.00KB", "3.25MB" and so on.</summary>
    public static string BytesFormatString(long sum) => sum switch
    {
        >= 1L << 40 => Text(sum, 40, "TB"),
        >= 1L << 30 => Text(sum, 30, "GB"),
        >= 1L << 20 => Text(sum, 20, "MB"),
        < 1L << 10 => string.Create(CultureInfo.InvariantCulture, $"{sum}B"),
        _ => Text(sum, 10, "KB"),
    };

    /// <summary>Moves a transform to a model or one of its bones. Only <see cref="EAttachMode.UseBone"/> keeps it attached.</summary>
    public static void Attach(IModelCommonBase? actor, Transform? attachTran, EAttachMode attachMode, EStickBone bone, Vector3 offset, Quaternion rot)
    {
        if (!EngineObject.IsAlive(actor) || attachTran == null)
            return;
        switch (attachMode)
        {
            case EAttachMode.Spawn:
                MoveObjectToPosition(actor.GetTran(), attachTran, offset, rot);
                break;
            case EAttachMode.Follow or EAttachMode.UseBonePos:
                MoveObjectToPosition(actor.GetBoneByIndex((int)bone), attachTran, offset);
                break;
            case EAttachMode.UseBone:
                actor.AttachingSth(attachTran, (int)bone, offset);
                break;
        }
    }

    public static void MoveObjectToPosition(Transform? endTran, Transform? movedingTran, Vector3 offset, Quaternion rotation)
    {
        if (endTran == null || movedingTran == null)
            return;
        MoveObjectToPosition(endTran, movedingTran, offset);
        movedingTran.Rotation = rotation;
    }

    public static void MoveObjectToPosition(Transform? endTran, Transform? movedingTran, Vector3 offset)
    {
        if (endTran != null && movedingTran != null)
            movedingTran.Position = endTran.Position + offset;
    }

    private static string Text(long sum, int power, string unit) => string.Create(CultureInfo.InvariantCulture, $"{sum / (double)(1L << power):N2}{unit}");
}
