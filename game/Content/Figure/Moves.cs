/*
 * Describes the figure's clips as key poses, derived from ready or Stance.Rest by chained changes.
 * FigureFile goes through All and samples the keys at 30 frames per second, so a key between two
 * frames, such as 0.27, is approached but not hit. Except for the run and the death, clips start
 * and end in ready and so can follow one another without a jump. Run is computed frame by frame,
 * with its legs from Gait.
 */
using static Content.Figure.Joint;

namespace Content.Figure;

/// <summary>A clip as key poses by time in seconds. An eased clip slows down around each key.</summary>
internal sealed record Move(string Name, bool IsEased, params (float Time, Stance Stance)[] Keys);

/// <summary>The figure's clips.</summary>
internal static class Moves
{
    /// <summary>
    /// Must stay above All: static initialisers run in textual order, and the methods that All
    /// calls read this pose.
    /// </summary>
    private static readonly Stance ready = Stance.Rest.Shifted(-0.02f).With(Spine, 3).Cape(2, 2)
        .Leg(LeftThigh, -18, 20, -2).Leg(RightThigh, 2, 14, -16)
        .Arm(LeftArm, 4, 10, -24).Arm(RightArm, -2, 16, -56, 12);

    public static Move[] All { get; } = [Idle(), Run(), Attack(), Cast(), Hit(), Cheer(), Death()];

    private static Move Idle()
    {
        Stance exhaled = ready.Shifted(-0.038f).With(Chest, 4).With(Skull, -2, 6).Cape(5, 7)
            .Leg(LeftThigh, -23, 30, -7).Leg(RightThigh, -3, 24, -21)
            .Arm(LeftArm, 2, 13, -30).Arm(RightArm, -5, 18, -60, 12);
        return new("idle", IsEased: true, (0, ready), (1, exhaled), (2, ready));
    }

    private static Move Run()
    {
        // Both numbers count frames at 30 per second; frames must equal the cycle length in Gait,
        // whose legs are half a cycle apart.
        const int frames = 20, landingFrame = 4;
        Stance leaning = Stance.Rest.With(Spine, 10).With(Skull, -9);
        Stance flight = leaning.With(Chest, 4, 12).With(Neck, 0, -10).Cape(30, 26).Arm(LeftArm, 40, 12, -60, 20).Arm(RightArm, -38, 12, -72, 30);
        Stance landing = leaning.With(Chest, 6, 4).Cape(42, 6).Arm(LeftArm, 14, 12, -66, 24).Arm(RightArm, -12, 12, -70, 28);
        // The 21 keys run from 0 to 0.67 s. The last one wraps to frame 0, so the loop closes, and
        // as keys and samples coincide there is nothing to ease.
        return new("run", IsEased: false, [.. Enumerable.Range(0, frames + 1).Select(frame => (frame / 30f, At(frame % frames)))]);

        Stance At(int frame)
        {
            // The second half of the cycle mirrors the first: frame 13 is frame 3 mirrored.
            if (frame >= frames / 2)
                return At(frame - frames / 2).Mirrored;
            // Frame 2 is halfway from flight to landing, and frame 7 halfway from landing to the
            // mirrored flight, which is where frame 10 takes over.
            Stance above = frame < landingFrame
                ? flight.Mix(landing, (float)frame / landingFrame)
                : landing.Mix(flight.Mirrored, (float)(frame - landingFrame) / (frames / 2 - landingFrame));
            return Gait.AddLegs(above, frame);
        }
    }

    private static Move Attack()
    {
        Stance raised = ready.Shifted(-0.02f, -0.06f).With(Spine, -8, -18).With(Chest, -4, -14).With(Skull, 6, 28)
            .Arm(RightArm, -140, 24, -55, 10).Arm(LeftArm, -40, 22, -50);
        Stance struck = Lunge().With(Spine, 16, 16).With(Chest, 8, 14).With(Skull, -16, -26).Arm(RightArm, -72, 4, -8, 62).Arm(LeftArm, 34, 24, -40);
        // Keys 0.4 and 0.53 differ only in the cape, so the body holds the blow while the cape
        // swings on.
        return new("attack", IsEased: true, (0, ready), (0.27f, raised), (0.4f, struck), (0.53f, struck.Cape(8, 22)), (0.8f, ready));
    }

    private static Move Cast()
    {
        Stance gathered = ready.Shifted(-0.01f, -0.05f).With(Spine, -8, 14).With(Skull, 4, -12).Arm(LeftArm, 30, 30, -115).Arm(RightArm, -50, 20, -60, 10);
        Stance thrown = Lunge().With(Spine, 12, -20).With(Skull, -10, 18).Arm(LeftArm, -100, 6, -6, -40).Arm(RightArm, -20, 22, -75, 20);
        return new("cast", IsEased: true, (0, ready), (0.27f, gathered), (0.4f, thrown), (0.63f, thrown.Cape(8, 22)), (0.9f, ready));
    }

    private static Move Hit() => new("hit", IsEased: true, (0, ready), (0.1f, Recoil()), (0.4f, ready));

    private static Move Cheer()
    {
        Stance crouched = Stance.Rest.Shifted(-0.13f).With(Spine, 14).Cape(0, 4)
            .Leg(LeftThigh, -38, 72, -34).Leg(RightThigh, -38, 72, -34).Arm(LeftArm, 10, 16, -95).Arm(RightArm, -10, 16, -90, 20);
        Stance jumping = Stance.Rest.Shifted(0.26f).With(Spine, -6).With(Skull, -14).Cape(24, 20)
            .Leg(LeftThigh, -20, 50, 24).Leg(RightThigh, 6, 26, 30).Arm(LeftArm, 0, 140, -20).Arm(RightArm, -160, 18, -8, 72);
        return new("cheer", IsEased: true, (0, ready), (0.23f, crouched), (0.53f, jumping), (0.87f, crouched), (1.2f, ready));
    }

    private static Move Death()
    {
        Stance buckling = Recoil().Shifted(-0.22f, -0.22f).With(Pelvis, -24).Leg(LeftThigh, -42, 74, -8).Leg(RightThigh, -28, 70, -18).Cape(30, 10);
        Stance lying = Stance.Rest.Shifted(-0.63f, -0.55f).With(Pelvis, -90).With(Skull, 4, 28).Cape(-9, 0)
            .Leg(LeftThigh, -16, 44, 20).Leg(RightThigh, 4, 6, 30).Arm(LeftArm, 10, 62, -12).Arm(RightArm, 10, 44, -6, 84);
        Stance bouncing = lying.Shifted(-0.58f, -0.55f).With(Skull, 18, 12).Leg(LeftThigh, -34, 40, 10).Leg(RightThigh, -20, 14, 20);
        // The two equal keys at the end keep the figure still for 0.1 s; the clip ends lying, not
        // in ready.
        return new("death", IsEased: false, (0, ready), (0.13f, Recoil()), (0.5f, buckling), (0.77f, lying), (0.9f, bouncing), (1.1f, lying), (1.2f, lying));
    }

    private static Stance Lunge() => ready.Shifted(-0.11f, 0.22f).Cape(26, 14).Leg(LeftThigh, -52, 54, -2).Leg(RightThigh, 22, 18, -30);

    /// <summary>
    /// Shared by Hit and Death, which both go from ready to this pose first, in 0.1 and 0.13 s.
    /// </summary>
    private static Stance Recoil() =>
        ready.Shifted(-0.03f, -0.1f).With(Spine, -14).With(Chest, -8).With(Skull, -12).Cape(26, 0).Arm(LeftArm, -26, 34, -44).Arm(RightArm, -24, 32, -54, 20);
}
