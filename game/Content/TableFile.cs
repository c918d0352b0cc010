using System.Text.Json;
using System.Text.Json.Serialization;
using Builder;
using Builder.Configuration;
using QUON.Config;

namespace Content;

/// <summary>Converts the JSON skill table to the client's binary sheet format.</summary>
internal static class TableFile
{
    // By default a misspelt column would be left out silently.
    private static readonly JsonSerializerOptions options = new() { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };

    public static byte[] Make(string path, Action<ConfPveSkill> change)
    {
        var rows = new Dictionary<int, object>();
        foreach (ConfPveSkill skill in Read(path))
        {
            change(skill);
            if (!rows.TryAdd(skill.id, skill))
                throw new ContentException($"{path} has two rows with the id {skill.id}.");
        }

        using var file = new MemoryStream();
        ConfigFileWriter.Write(file, "sheet_cfg.dat", new ConfigSheet("skill", ById: rows));
        return file.ToArray();
    }

    private static ConfPveSkill[] Read(string path)
    {
        try
        {
            return JsonSerializer.Deserialize<ConfPveSkill[]>(File.ReadAllText(path), options)!;
        }
        catch (JsonException e)
        {
            throw ContentException.Of(path, e, "is not a valid table");
        }
    }
}
