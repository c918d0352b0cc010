using System.Text;
using Builder;
using Content.Pictures;

namespace Content;

/// <summary>Makes the packages of the small game: its files, its pictures and tables, and its code.</summary>
/// <param name="folder">Where everything that is built goes. What is there from an earlier time makes the next build quick.</param>
public sealed class GameContent(string folder)
{
    /// <summary>The version with which the client is delivered.</summary>
    public const string ClientVersion = "1.0.0";

    private static readonly string[] packages = ["Main", "Corvo"];

    // Seen from the folder of any program of this tree.
    private static readonly string root = Path.GetFullPath("../../../..", AppContext.BaseDirectory);

    /// <summary>What the content server delivers.</summary>
    public string Server => Path.Combine(folder, "server");

    /// <summary>Builds an edition; with a folder of the application also what the client is delivered with.</summary>
    public BuildResult Build(Edition edition, string? application = null)
    {
        string source = Path.Combine(folder, "source" + edition.Number);
        Gather(edition, source);
        string configuration = Path.GetFileName(Path.GetDirectoryName(AppContext.BaseDirectory.TrimEnd('/'))!) == "Release" ? "Release" : "Debug";
        return ContentBuilder.Build(new BuildSettings
        {
            Content = source,
            Work = Path.Combine(folder, "work" + edition.Number),
            Server = Server,
            Application = application,
            ApplicationVersion = ClientVersion,
            Version = $"1.0.{edition.Number}.*",
            Code = [.. ((string[])["OutpostBase", "Outpost"]).Select(name => Path.Combine(root, "game/Code", name, "bin", configuration, name + ".dll"))],
        });
    }

    /// <summary>Brings the edition's files together. Those that haven't changed are left alone.</summary>
    private static void Gather(Edition edition, string source)
    {
        var kept = new HashSet<string>();
        string content = Path.Combine(root, "game/Content");
        for (int number = 0; number <= edition.Number; number++)
        {
            string layer = number == 0 ? content : Path.Combine(content, "Edition" + number);
            foreach (string package in packages.Where(package => Directory.Exists(Path.Combine(layer, package))))
            {
                foreach (string file in Directory.EnumerateFiles(Path.Combine(layer, package), "*", SearchOption.AllDirectories))
                    Write(Path.GetRelativePath(layer, file), File.ReadAllBytes(file));
            }
        }

        string skills = File.ReadAllText(Path.Combine(content, "Tables/skills.json"));
        Write("Corvo/Assets/BrennAssets/BinaryData/data_dat/sheet_cfg.dat", TableFile.Make(skills, edition.Balance));

        const string pictures = "Main/Assets/BrennAssets/Texture/", atlases = "Main/Assets/BrennAssets/UIAtlas/";
        Write(pictures + "background.jpg", Landscape.Paint(edition.Time, seed: 35));
        Write(pictures + "postcards/pass.jpg", Landscape.Paint(Daytime.Noon, seed: 21));
        Write(pictures + "postcards/peaks.jpg", Landscape.Paint(Daytime.Dawn, seed: 29));
        Write(pictures + "postcards/lake.jpg", Landscape.Paint(Daytime.Night, seed: 30));
        Write(pictures + "glow.png", Badge.Glow());
        for (int i = 0; i < Badge.Count; i++)
            Write($"{pictures}badges/badge{i}.png", Badge.Draw(i));
        const string film = "Main/Assets/BrennAssets/Video/colours.mp4";
        if (!File.Exists(Path.Combine(source, film)))
            Film.Make(Directory.CreateDirectory(Path.Combine(source, Path.GetDirectoryName(film)!)) + "/colours.mp4");
        kept.Add(Path.Combine(source, film));
        var (picture, sprites) = IconSheet.Draw(File.ReadAllText(Path.Combine(content, "icons.txt")), "icons.png");
        Write(atlases + "icons.png", picture);
        Write(atlases + "icons.sprites", Encoding.UTF8.GetBytes(sprites));

        foreach (string gone in Directory.EnumerateFiles(source, "*", SearchOption.AllDirectories).Where(file => !kept.Contains(file)))
            File.Delete(gone);

        void Write(string path, byte[] bytes)
        {
            string place = Path.Combine(source, path);
            kept.Add(place);
            if (File.Exists(place) && File.ReadAllBytes(place).AsSpan().SequenceEqual(bytes))
                return;
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            File.WriteAllBytes(place, bytes);
        }
    }
}
