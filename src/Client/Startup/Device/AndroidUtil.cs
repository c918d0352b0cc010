using System.Globalization;
using Engine.Application;
using Engine.Native;

/// <summary>Queries the device's Android ID and region.</summary>
public static class AndroidUtil
{
    public static string GetAndroidId()
    {
        try
        {
            NativeObject activity = NativeSide.Activity ?? throw new NativeException("There is no Android activity.");
            using NativeObject resolver = activity.Call<NativeObject>("getContentResolver");
            return NativeSide.Class("android.provider.Settings$Secure").Call<string>("getString", resolver, "android_id");
        }
        catch (Exception)
        {
            LeveledLog.Error("get androidId error!");
            throw;
        }
    }

    /// <summary>The region code of the current culture.</summary>
    public static string GetCountry() => RegionInfo.CurrentRegion.Name;
}
