using System.Text.Json;
using Engine.Assets;

namespace Engine.Audio;

/// <summary>Builds a <see cref="Mixer"/> from a .mixer file.</summary>
internal static class MixerReader
{
    public static Mixer Make(AssetFile file, JsonElement root)
    {
        var names = new Dictionary<string, int>();
        var values = new List<float>();
        foreach (JsonProperty parameter in root.GetProperty("parameters").EnumerateObject())
        {
            names.Add(parameter.Name, values.Count);
            values.Add(parameter.Value.GetSingle());
        }

        var nodes = new Dictionary<string, GroupNode>();
        var sources = new List<(string Path, JsonElement Source)>();
        foreach (JsonElement source in root.GetProperty("groups").EnumerateArray())
        {
            file.ExpectOnly(source, "path", "volume", "effects", "sends", "out");
            string path = source.GetProperty("path").GetString()!;
            GroupFilter[] filters = [.. Items(source, "effects")
                .SelectMany(effect => effect.EnumerateObject())
                .Select(effect => new GroupFilter(EffectOf(effect.Name), IndexOf(effect.Value)))];
            nodes.Add(path, new(VolumeOf(source), filters, new GroupSend[Items(source, "sends").Count()]));
            sources.Add((path, source));
        }

        foreach (var (path, source) in sources)
            Connect(path, source);

        var mixer = new Mixer(names, [.. values], new(Sort([.. sources.Select(source => nodes[source.Path])]), values.Count));
        foreach (var (path, _) in sources)
            file.AddPart(path, mixer.Add(path, nodes[path]));
        return mixer;

        void Connect(string path, JsonElement source)
        {
            GroupNode node = nodes[path];
            int i = 0;
            foreach (JsonElement send in Items(source, "sends"))
                node.Sends[i++] = new() { To = NodeOf(send.GetProperty("to").GetString()!), Volume = VolumeOf(send) };
            string above = path[..Math.Max(0, path.LastIndexOf('/'))];
            bool isNamed = source.TryGetProperty("out", out JsonElement given);
            string to = isNamed ? given.GetString()! : above;
            node.IsOutput = !isNamed && above.Length == 0;
            node.Out = to.Length == 0 ? null : NodeOf(to);
        }

        GroupNode NodeOf(string path) => nodes.GetValueOrDefault(path) ?? throw new InvalidDataException($"There is no group \"{path}\".");

        int VolumeOf(JsonElement owner) => owner.TryGetProperty("volume", out JsonElement volume) ? IndexOf(volume) : -1;
        int IndexOf(JsonElement name) =>
            names.TryGetValue(name.GetString()!, out int index) ? index : throw new InvalidDataException($"There is no parameter \"{name}\".");
    }

    private static SoundEffect EffectOf(string name) => name switch
    {
        "lowPass" => new PassFilterEffect(isLowPass: true),
        "highPass" => new PassFilterEffect(isLowPass: false),
        _ => throw new InvalidDataException($"There is no effect \"{name}\"."),
    };

    private static IEnumerable<JsonElement> Items(JsonElement source, string name) =>
        source.TryGetProperty(name, out JsonElement list) ? list.EnumerateArray() : [];

    /// <summary>Sorts topologically, each group before the groups that it feeds. Throws on a cycle.</summary>
    private static GroupNode[] Sort(List<GroupNode> groups)
    {
        var sorted = new List<GroupNode>();
        var entered = new HashSet<GroupNode>();
        foreach (GroupNode group in groups)
            Visit(group);
        sorted.Reverse();
        return [.. sorted];

        void Visit(GroupNode group)
        {
            if (sorted.Contains(group))
                return;
            if (!entered.Add(group))
                throw new InvalidDataException("Its groups' outputs and sends form a cycle.");
            if (group.Out != null)
                Visit(group.Out);
            foreach (GroupSend send in group.Sends)
                Visit(send.To!);
            sorted.Add(group);
        }
    }
}
