using System.Collections.Immutable;
using System.Numerics;

namespace Content.Figure;

/// <summary>
/// A key pose: joint angles in degrees and an offset of the pelvis. Positive pitch tips an upright joint forward and swings a hanging limb back;
/// positive yaw turns to the figure's left; positive roll swings a hanging limb to its left.
/// </summary>
internal sealed record Stance(ImmutableDictionary<Joint, Vector3> Angles, Vector3 Offset)
{
    public static Stance Rest { get; } = new([], Vector3.Zero);

    /// <summary>The same pose with left and right swapped.</summary>
    public Stance Mirrored =>
        new(Angles.ToImmutableDictionary(pair => Rig.Opposite(pair.Key), pair => pair.Value * new Vector3(1, -1, -1)), Rig.Mirror(Offset));

    /// <summary>A pose between this one (0) and another (1).</summary>
    public Stance Mix(Stance other, float share) => new(
        Angles.Keys.Union(other.Angles.Keys).ToImmutableDictionary(
            joint => joint, joint => Vector3.Lerp(Angles.GetValueOrDefault(joint), other.Angles.GetValueOrDefault(joint), share)),
        Vector3.Lerp(Offset, other.Offset, share));

    public Stance With(Joint joint, float pitch, float yaw = 0, float roll = 0) => this with { Angles = Angles.SetItem(joint, new(pitch, yaw, roll)) };

    /// <summary>Sets the pitch of the three joints of a leg.</summary>
    public Stance Leg(Joint thigh, float hip, float knee, float ankle) => With(thigh, hip).With(thigh + 2, knee).With(thigh + 4, ankle);

    /// <summary>Poses an arm; positive <paramref name="spread"/> lifts it away from the body on either side.</summary>
    public Stance Arm(Joint arm, float shoulder, float spread, float elbow, float wrist = 0) =>
        With(arm, shoulder, roll: arm == Joint.LeftArm ? spread : -spread).With(arm + 2, elbow).With(arm + 4, wrist);

    public Stance Cape(float top, float hem) => With(Joint.Cape, top).With(Joint.CapeHem, hem);

    public Stance Shifted(float up, float forward = 0) => this with { Offset = new(0, up, forward) };

    public Quaternion RotationOf(Joint joint)
    {
        Vector3 radians = Vector3.DegreesToRadians(Angles.GetValueOrDefault(joint));
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }
}
