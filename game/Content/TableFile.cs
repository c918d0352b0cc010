using System.Text.Json;
using Builder.Configuration;
using QUON.Config;

namespace Content;

/// <summary>Converts the JSON skill table to the client's binary sheet format.</summary>
internal static class TableFile
{
    public static byte[] Make(string skills, Action<ConfPveSkill> change)
    {
        var rows = new Dictionary<int, object>();
        foreach (ConfPveSkill skill in JsonSerializer.Deserialize<ConfPveSkill[]>(skills)!)
        {
            change(skill);
            rows.Add(skill.id, skill);
        }

        using var file = new MemoryStream();
        ConfigFileWriter.Write(file, "sheet_cfg.dat", new ConfigSheet("skill", ById: rows));
        return file.ToArray();
    }
}
