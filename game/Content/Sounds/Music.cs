namespace Content.Sounds;

/// <summary>
/// The game's two pieces. Each clip opens with a lead-in as long as its cross-fade, so that the next clip's first beat lands on this one's last bar line.
/// </summary>
internal static class Music
{
    // These match the transition times in bank_music.data and audio_settings.data.
    private const float HarpLeadIn = 1, MarchLeadIn = 0.1f;
    private const float HarpEighth = 0.3f, MarchBeat = 0.5f;
    private const int Rest = 0;

    /// <summary>A seamless loop: broken chords in D major over a soft pad.</summary>
    public static Score Harp()
    {
        int[][] chords = [[50, 57, 62, 66, 69], [47, 54, 62, 66, 71], [43, 55, 62, 67, 71], [50, 57, 64, 66, 74], [43, 55, 59, 67, 74], [45, 57, 61, 64, 69]];
        int[] pattern = [0, 1, 2, 3, 4, 3, 2, 3];
        float barLength = pattern.Length * HarpEighth;
        var score = new Score(HarpLeadIn + chords.Length * barLength);
        score.Add(Instrument.Pad, chords[0][1], 0, HarpLeadIn, 0.04f);
        foreach (var (bar, chord) in chords.Index())
        {
            float start = HarpLeadIn + bar * barLength;
            score.Add(Instrument.Pad, chord[1], start, barLength, 0.05f, -0.4f).Add(Instrument.Pad, chord[2], start, barLength, 0.04f, 0.4f);
            // The last bar rests on its top note, which rings through the cross-fade.
            int notes = bar == chords.Length - 1 ? 5 : pattern.Length;
            for (int i = 0; i < notes; i++)
                score.Add(Instrument.Harp, chord[pattern[i]], start + i * HarpEighth, 1.2f, i == 0 ? 0.17f : 0.13f, (pattern[i] - 2) * 0.2f);
        }

        return score;
    }

    public static Score MarchIntro() => March([55, 55], Instrument.Horn, [55, Rest, 55, 55, 62, Rest, Rest, Rest, 59, Rest, 62, 59, 62, Rest, Rest, Rest]);

    public static Score MarchLoop() => March([55, 48, 55, 50], Instrument.Flute,
    [
        79, Rest, 74, 76, 79, Rest, 81, 83,
        84, Rest, 83, 81, 79, Rest, 76, Rest,
        74, Rest, 79, 81, 83, Rest, 79, 83,
        81, 79, 78, 76, 74, Rest, 78, Rest,
    ]);

    public static Score MarchEnding()
    {
        const float finalBeat = MarchLeadIn + 2 * MarchBeat;
        var score = new Score(finalBeat + 1.8f);
        foreach (var (i, note) in ((int[])[62, 64, 66, 69]).Index())
            score.Add(Instrument.Horn, note, MarchLeadIn + i * MarchBeat / 2, 0.15f, 0.12f);
        foreach (var (i, note) in ((int[])[43, 55, 62, 67, 71]).Index())
            score.Add(Instrument.Horn, note, finalBeat, 1.2f, 0.05f, (i - 2) * 0.2f);
        return score.Add(Instrument.Drum, 43, finalBeat, 0.6f, 0.2f);
    }

    /// <summary>One bar of four beats per root note, with the melody in eighths on top.</summary>
    private static Score March(int[] roots, Instrument lead, int[] melody)
    {
        var score = new Score(MarchLeadIn + roots.Length * 4 * MarchBeat);
        for (int beat = 0; beat < roots.Length * 4; beat++)
        {
            float at = MarchLeadIn + beat * MarchBeat;
            bool isStrong = beat % 2 == 0;
            score.Add(Instrument.Harp, roots[beat / 4] + (isStrong ? 0 : 7), at, 0.2f, 0.12f, -0.3f);
            score.Add(isStrong ? Instrument.Drum : Instrument.WoodBlock, isStrong ? 43 : 74, at, 0.3f, isStrong ? 0.16f : 0.05f, 0.2f);
        }

        foreach (var (i, note) in melody.Index().Where(step => step.Item != Rest))
        {
            int eighths = 1 + melody.Skip(i + 1).TakeWhile(next => next == Rest).Count();
            score.Add(lead, note, MarchLeadIn + i * MarchBeat / 2, eighths * MarchBeat / 2 - 0.1f, 0.11f, 0.1f);
        }

        return score;
    }
}
