namespace Tovin.NuvoAudio.Runtime;

internal static class PlayerSpatial
{
    public static void Apply(AudioEmitter source, in PlaybackPreference pref, SpatialSetting? setting)
    {
        if (pref.HasFollowTarget(out _))
        {
            MakePositional(source, setting);
        }
        else if (pref.HasSpecifiedPosition(out Vector3 position))
        {
            source.Transform.Position = position;
            MakePositional(source, setting);
        }

        if (setting == null)
            return;
        source.Pan = setting.StereoPan;
        source.DopplerLevel = setting.DopplerLevel;
        source.MinDistance = setting.MinDistance;
        source.MaxDistance = setting.MaxDistance;
        source.SetCustomCurveOrResetDefault(setting.ReverbZoneMix, AudioCurve.ReverbZoneMix);
        source.SetCustomCurveOrResetDefault(setting.Spread, AudioCurve.Spread);
        source.Rolloff = setting.RolloffMode;
        if (setting.RolloffMode == Rolloff.Custom)
            source.SetCurve(AudioCurve.CustomRolloff, setting.CustomRolloff);
    }

    /// <summary>The player template must have these values too, or a player's first play differs from its later ones.</summary>
    public static void Reset(AudioEmitter source)
    {
        source.SpatialBlend = AudioConstant.SpatialBlend_2D;
        source.Transform.Position = Vector3.Zero;
        source.Pan = AudioConstant.DefaultPanStereo;
        source.DopplerLevel = AudioConstant.DefaultDoppler;
        source.MinDistance = AudioConstant.AttenuationMinDistance;
        source.MaxDistance = AudioConstant.AttenuationMaxDistance;
        source.ReverbZoneMix = AudioConstant.DefaultReverZoneMix;
        source.Spread = AudioConstant.DefaultSpread;
        source.Rolloff = AudioConstant.DefaultRolloffMode;
    }

    private static void MakePositional(AudioEmitter source, SpatialSetting? setting)
    {
        if (setting == null || setting.SpatialBlend.IsDefaultCurve(AudioConstant.SpatialBlend_2D))
            source.SpatialBlend = AudioConstant.SpatialBlend_3D;
        else
            source.SetCurve(AudioCurve.SpatialBlend, setting.SpatialBlend);
    }
}
