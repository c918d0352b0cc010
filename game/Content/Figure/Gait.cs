using System.Numerics;
using static Content.Figure.Joint;

namespace Content.Figure;

/// <summary>The legs of a run. A foot on the ground moves back exactly as fast as the figure runs, so that it stays where it landed.</summary>
internal static class Gait
{
    /// <summary>In metres per second. Whatever moves the figure must use the same speed.</summary>
    private const float Speed = 2.6f;

    private const int Frames = 20, FramesPerSecond = 30, Landing = 3, Passing = 14, LiftOff = 10;
    private const float LandingReach = 0.3f, LiftOffPitch = 60;

    private static readonly Vector3 passing = new(2, 104, 20), reaching = new(-48, 22, -4);

    /// <summary>Sets both legs and the height of the pelvis.</summary>
    public static Stance AddLegs(Stance above, int frame)
    {
        Stance stance = above.Shifted(PelvisOffset(frame));
        foreach (var (thigh, at) in ((Joint, int)[])[(LeftThigh, frame), (RightThigh, (frame + Frames / 2) % Frames)])
        {
            var (angles, toe) = LegAt(at);
            stance = stance.Leg(thigh, angles.X, angles.Y, angles.Z).With(thigh + (LeftToe - LeftThigh), toe);
        }

        return stance;
    }

    /// <summary>Lowest in the middle between landing and lift-off.</summary>
    private static float PelvisOffset(int frame) => -0.045f + 0.035f * MathF.Cos((frame - 1) * MathF.Tau / (Frames / 2));

    /// <summary>The pitch of hip, knee and ankle, and that of the toes.</summary>
    private static (Vector3 Angles, float Toe) LegAt(int frame) => frame switch
    {
        < Landing => (Vector3.Lerp(reaching, OnGround(Landing).Angles, (float)frame / Landing), 0),
        <= LiftOff => OnGround(frame),
        <= Passing => Lift((float)(frame - LiftOff) / (Passing - LiftOff)),
        _ => (Reach((float)(frame - Passing) / (Frames - Passing)), 0),
    };

    private static (Vector3, float) Lift(float share)
    {
        var (angles, toe) = OnGround(LiftOff);
        return (Vector3.Lerp(angles, passing, share), toe * (1 - share));
    }

    // The knee stretches late, or the foot would scrape over the ground.
    private static Vector3 Reach(float share) => passing + (reaching - passing) * new Vector3(share, share * share, share);

    /// <summary>Bends the leg so that its toes are where the ground has carried them since the landing.</summary>
    private static (Vector3 Angles, float Toe) OnGround(int frame)
    {
        float share = (float)(frame - Landing) / (LiftOff - Landing), rolled = Math.Max(0, share - 0.4f) / 0.6f, pitch = LiftOffPitch * rolled * rolled;
        Vector3 toe = Rig.PositionOf(LeftToe), thigh = Rig.PositionOf(LeftThigh);
        Vector3 heel = Vector3.Transform(Rig.PositionOf(LeftFoot) - toe, Quaternion.CreateFromAxisAngle(Vector3.UnitX, float.DegreesToRadians(pitch)));
        float forward = LandingReach - Speed * (frame - Landing) / FramesPerSecond + heel.Z;
        float down = thigh.Y + PelvisOffset(frame) - toe.Y - heel.Y;

        float length = thigh.Y - Rig.PositionOf(LeftFoot).Y, direction = float.RadiansToDegrees(MathF.Atan2(-forward, down));
        float bend = float.RadiansToDegrees(MathF.Acos(Math.Min(1, MathF.Sqrt(forward * forward + down * down) / length)));
        return (new(direction - bend, 2 * bend, pitch - direction - bend), -pitch);
    }
}
