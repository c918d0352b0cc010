using System.Text.Json;

namespace Content.Sounds;

/// <summary>Writes the mixer that the audio manager expects: generic tracks, and dominator tracks that ducking does not reach.</summary>
public static class MixerFile
{
    private const int Silence = -80;

    private static readonly (string Kind, float Open)[] filters = [("LowPass", 22000), ("LowPass2", 22000), ("HighPass", 10), ("HighPass2", 10)];

    public static byte[] Make(int tracks = 32, int dominators = 3)
    {
        var parameters = new Dictionary<string, float> { ["Master"] = 0, ["Main"] = 0, ["Main_Dominated"] = Silence };
        foreach (string path in (string[])["Main", "Effect"])
        {
            foreach (var (kind, open) in filters)
                parameters.Add($"{path}_{kind}", open);
        }

        var groups = new List<object>
        {
            new { path = "Master", volume = "Master" },
            new { path = "Master/Main", volume = "Main" },
            new { path = "Master/Main_Dominated", volume = "Main_Dominated", effects = Effects("Main") },
            new { path = "Master/Sum", @out = "", sends = new object[] { new { to = "Master/Main" }, new { to = "Master/Main_Dominated" } } },
            new { path = "Master/Effect", @out = "Master/Sum", effects = Effects("Effect") },
        };
        for (int i = 1; i <= tracks; i++)
            AddTrack("Master/Sum/", "Track" + i);
        for (int i = 1; i <= dominators; i++)
            AddTrack("Master/", "Dominator" + i);
        return JsonSerializer.SerializeToUtf8Bytes(new { parameters, groups });

        void AddTrack(string above, string name)
        {
            parameters.Add(name, Silence);
            parameters.Add(name + "_Effect", Silence);
            groups.Add(new { path = above + name, volume = name, sends = new object[] { new { to = "Master/Effect", volume = name + "_Effect" } } });
        }
    }

    private static object[] Effects(string path) =>
        [.. filters.Select(filter =>
            new Dictionary<string, string> { [filter.Kind.StartsWith("Low", StringComparison.Ordinal) ? "lowPass" : "highPass"] = $"{path}_{filter.Kind}" })];
}
