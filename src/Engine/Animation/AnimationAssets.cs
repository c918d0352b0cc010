using System.Text.Json;
using Engine.Assets;

namespace Engine.Animation;

/// <summary>Registers the asset readers for models, clips and controllers.</summary>
internal static class AnimationAssets
{
    private const int Slots = 15;

    public static void Register(AssetKinds kinds)
    {
        kinds.Add(".glb", static file => ModelFile.Read(file.Bytes), static (file, model) => new ModelTemplate(model, file).Make());
        kinds.AddDocument(".clip", Clip);
        kinds.AddDocument(".controller", Controller);
    }

    /// <summary>Registers the built-in controller of empty slots, which an <see cref="OverrideController"/> fills.</summary>
    public static void Register(ResourceFolder resources) => resources.Add("controller1", static () =>
    {
        var states = new AnimationState[Slots];
        for (int i = 0; i < Slots; i++)
        {
            string name = $"State{i + 1}";
            states[i] = new(name, new MotionClip(name, 1, loops: true, []), 1);
        }

        return new AnimationController(states, states[0].Hash);
    });

    private static MotionClip Clip(AssetFile file, JsonElement root)
    {
        file.ExpectOnly(root, "clip", "loops", "events");
        MotionClip source = file.Refer<MotionClip>(root.GetProperty("clip").GetString()!) ?? throw new InvalidDataException("Its clip is missing.");
        var clip = new MotionClip(file.Name, source.Length, root.TryGetProperty("loops", out JsonElement loops) && loops.GetBoolean(), source.Tracks);
        if (!root.TryGetProperty("events", out JsonElement events))
            return clip;
        // Modelling tools count from frame 1, so the time that they show for the last frame lies behind the end.
        foreach (JsonElement entry in events.EnumerateArray())
            clip.Events.Add(new(Math.Min(entry[0].GetSingle(), clip.Length), entry[1].GetString()!, entry.GetArrayLength() > 2 ? Argument(entry[2]) : null));
        return clip;
    }

    private static object? Argument(JsonElement value) => value.ValueKind switch
    {
        JsonValueKind.String => value.GetString(),
        JsonValueKind.Number when value.TryGetInt32(out int integer) => integer,
        JsonValueKind.Number => value.GetSingle(),
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => null,
    };

    private static AnimationController Controller(AssetFile file, JsonElement root)
    {
        file.ExpectOnly(root, "default", "states");
        var states = new List<AnimationState>();
        foreach (JsonElement state in root.GetProperty("states").EnumerateArray())
        {
            file.ExpectOnly(state, "name", "clip", "speed");
            MotionClip? clip = state.TryGetProperty("clip", out JsonElement reference) && reference.GetString() is { } text
                ? file.Refer<MotionClip>(text)
                : null;
            states.Add(new(state.GetProperty("name").GetString()!, clip, state.TryGetProperty("speed", out JsonElement speed) ? speed.GetSingle() : 1));
        }

        int first = root.TryGetProperty("default", out JsonElement name) ? NameHash.Of(name.GetString()!) : states.Count > 0 ? states[0].Hash : 0;
        if (states.Count > 0 && !states.Exists(state => state.Hash == first))
            throw new InvalidDataException($"The default state \"{name.GetString()}\" does not exist.");
        return new([.. states], first);
    }
}
