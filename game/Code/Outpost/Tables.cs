using System.Text;
using QUON.Common.Config;
using QUON.Config;
using varn;

namespace Outpost;

/// <summary>The game's configuration, read from the package "Corvo".</summary>
public static class Tables
{
    private const string SheetFile = "data_dat/sheet_cfg.dat", SkillSheet = "skill";

    private static BinarySheetConfigManager sheets = new();

    /// <summary>A one-line release note for the current version.</summary>
    public static string News => Encoding.UTF8.GetString(Read("news.txt")).Trim();

    /// <summary>All skills, in table order.</summary>
    public static IEnumerable<ConfPveSkill> Skills => SheetDatabase.Instance.GetSheetItemIds(SkillSheet)
        .Select(id => sheets.GetEntitySheetById<ConfPveSkill>(id, SkillSheet, showErrorIfNotExist: true)!);

    /// <summary>Reads the tables of the current version.</summary>
    public static void Open()
    {
        sheets.Clear();
        // A manager caches its rows for as long as it lives, so each version needs a new one.
        sheets = new();
        sheets.Init(new MemoryStream(Read(SheetFile)));
    }

    private static byte[] Read(string name) => ResourceCore.GetInstance().LoadConfigBinaryData(name) ?? [];
}
