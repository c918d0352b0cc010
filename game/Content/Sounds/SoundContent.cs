namespace Content.Sounds;

/// <summary>Generates the mixer and the clips, so that no recording has to be checked in.</summary>
internal static class SoundContent
{
    private const string FightFolder = "Main/Assets/BrennAssets/Audio/fight/";

    // Holds one folder, and so one bundle, for each bank.
    private const string Folder = "Main/Assets/Sounds/";

    // Made once for all editions.
    private static readonly Dictionary<string, Lazy<byte[]>> clips = new()
    {
        ["music/harp"] = Ogg(Music.Harp),
        ["music/march_intro"] = Ogg(Music.MarchIntro),
        ["music/march_loop"] = Ogg(Music.MarchLoop),
        ["music/march_ending"] = Ogg(Music.MarchEnding),
        ["sfx/chime1"] = Ogg(() => Chime(74)),
        ["sfx/chime2"] = Ogg(() => Chime(76)),
        ["sfx/chime3"] = Ogg(() => Chime(81)),
        ["sfx/chime4"] = Ogg(() => Chime(83)),
        ["sfx/drum_low"] = Ogg(() => Drum(45)),
        ["sfx/drum_high"] = Ogg(() => Drum(50)),
        ["sfx/horn"] = Ogg(Horn),
        ["ambience/sleigh"] = Ogg(Sleigh),
    };

    public static void AddTo(SourceFolder files)
    {
        files.Write(Folder + "outpost.mixer", MixerFile.Make());
        files.Make(FightFolder + "clash.wav", SoundFile.Clash);
        files.Make(FightFolder + "whoosh.wav", SoundFile.Whoosh);
        files.Make(FightFolder + "chime.wav", SoundFile.Chime);
        foreach (var (name, clip) in clips)
        {
            files.Make($"{Folder}{name}.ogg", () =>
            {
                // When one is out of date, all are; and most of the time goes into starting the encoder.
                Parallel.ForEach(clips.Values, static other => _ = other.Value);
                return clip.Value;
            });
        }
    }

    private static Lazy<byte[]> Ogg(Func<Score> compose) => new(() => compose().ToOgg());

    private static Score Chime(int note) => new Score(2).Add(Instrument.Chime, note, 0, 1.4f, 0.17f);

    private static Score Drum(int note) => new Score(0.6f).Add(Instrument.Drum, note, 0, 0.5f, 0.28f);

    private static Score Horn() => new Score(2.8f)
        .Add(Instrument.Horn, 57, 0.1f, 0.4f, 0.17f)
        .Add(Instrument.Horn, 62, 0.6f, 0.3f, 0.17f)
        .Add(Instrument.Horn, 69, 1, 1.5f, 0.15f)
        .Add(Instrument.Horn, 62, 1, 1.5f, 0.08f);

    /// <summary>Hoofbeats and small bells, with a lead-in like the music's.</summary>
    private static Score Sleigh()
    {
        const float leadIn = 0.15f, step = 0.2f;
        const int steps = 16;
        int[] bells = [86, 88, 93, 95];
        var random = new Random(7);
        var score = new Score(leadIn + steps * step);
        for (int i = 0; i < steps; i++)
        {
            score.Add(Instrument.Chime, bells[random.Next(bells.Length)], leadIn + i * step, 0.1f, 0.04f + 0.04f * random.NextSingle());
            if (i % 4 != 3)
                score.Add(Instrument.WoodBlock, i % 2 == 0 ? 69 : 64, leadIn + i * step, 0.15f, 0.14f);
        }

        return score;
    }
}
