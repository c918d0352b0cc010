using Engine.Application;
using Open.Tools;

/// <summary>Keeps a panel clear of the notch, using the inset that the native plugin reports.</summary>
public class DeviceFitSafeArea : FitSafeArea
{
    protected override Rect GetScreenSafeArea()
    {
        int offset = StageTools.GetOffsetSafeArea();
        return DeviceInfo.ScreenDirection == DeviceInfo.eScreenDirection.Horizontal
            ? new Rect(offset, 0, Screen.Width - 2 * offset, Screen.Height)
            : new Rect(0, offset, Screen.Width, Screen.Height - 2 * offset);
    }
}
