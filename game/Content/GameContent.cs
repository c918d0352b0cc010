using System.Security.Cryptography;
using System.Text;
using Builder;
using Content.Figure;
using Content.Pictures;
using Content.Sounds;
using Content.World;

namespace Content;

/// <summary>Builds the small game's packages in both editions, from its source files, generated assets and assemblies.</summary>
public sealed class GameContent
{
    /// <summary>The version that the client ships with.</summary>
    public const string ClientVersion = "1.0.0";

    private static readonly string[] packages = ["Main", "Corvo"], assemblies = ["OutpostBase", "Outpost"];

    // Programs run four folders below the repository's root, such as game/Play/bin/Debug.
    private static readonly string root = Path.GetFullPath("../../../..", AppContext.BaseDirectory);
    private static readonly string content = Path.Combine(root, "game/Content");

    private readonly string folder;

    /// <summary>Builds what has changed since the last time.</summary>
    public GameContent(string folder)
    {
        this.folder = folder;
        // Two programs that build into the same folder take turns.
        using var turn = new Mutex(initiallyOwned: false, "Quon.Content." + Convert.ToHexString(MD5.HashData(Encoding.UTF8.GetBytes(folder))));
        try
        {
            turn.WaitOne();
        }
        catch (AbandonedMutexException)
        {
            // The other process was killed during its build; this build completes it.
        }

        First = Build(Edition.First);
        Second = Build(Edition.Second);
        turn.ReleaseMutex();
    }

    /// <summary>The folder that the content server serves.</summary>
    public string Server => Path.Combine(folder, "server");

    /// <summary>The folder of the files that ship with the client.</summary>
    public string Application => Path.Combine(folder, "application");

    public BuildResult First { get; }

    public BuildResult Second { get; }

    private BuildResult Build(Edition edition)
    {
        string source = Path.Combine(folder, "source" + edition.Number), configuration = new DirectoryInfo(AppContext.BaseDirectory).Name;
        Gather(edition, source);
        return ContentBuilder.Build(new BuildSettings
        {
            Content = source,
            Work = Path.Combine(folder, "work" + edition.Number),
            Server = Server,
            Application = edition == Edition.First ? Application : null,
            ApplicationVersion = ClientVersion,
            RequiresStartupTemplate = true,
            Version = $"1.0.{edition.Number}.*",
            Code = [.. assemblies.Select(name => Path.Combine(root, "game/Code", name, "bin", configuration, name + ".dll"))],
        });
    }

    /// <summary>Assembles an edition's source folder from checked-in and generated files.</summary>
    private static void Gather(Edition edition, string source)
    {
        var files = new SourceFolder(source);
        for (int number = 0; number <= edition.Number; number++)
        {
            string layer = number == 0 ? content : Path.Combine(content, "Edition" + number);
            foreach (string package in packages.Where(package => Directory.Exists(Path.Combine(layer, package))))
            {
                foreach (string file in Directory.EnumerateFiles(Path.Combine(layer, package), "*", SearchOption.AllDirectories))
                    files.Write(Path.GetRelativePath(layer, file), File.ReadAllBytes(file));
            }
        }

        files.Write(
            "Corvo/Assets/BrennAssets/BinaryData/data_dat/sheet_cfg.dat", TableFile.Make(Path.Combine(content, "Tables/skills.json"), edition.Balance));

        const string pictures = "Main/Assets/BrennAssets/Texture/", atlases = "Main/Assets/BrennAssets/UIAtlas/";
        var (picture, sprites) = IconSheet.Draw(File.ReadAllText(Path.Combine(content, "icons.txt")), "icons.png");
        files.Write(atlases + "icons.png", picture);
        files.Write(atlases + "icons.sprites", Encoding.UTF8.GetBytes(sprites));
        files.Make(pictures + "background.jpg", () => Landscape.Paint(edition.Time, seed: 35, isLit: false));
        files.Make(pictures + "backdrop.jpg", () => Landscape.PaintBackdrop(edition.Time, seed: 35));
        files.Make(pictures + "postcards/pass.jpg", static () => Landscape.Paint(Daytime.Noon, seed: 21));
        files.Make(pictures + "postcards/peaks.jpg", static () => Landscape.Paint(Daytime.Dawn, seed: 29));
        files.Make(pictures + "postcards/lake.jpg", static () => Landscape.Paint(Daytime.Night, seed: 30));
        files.Make(pictures + "glow.png", Badge.Glow);
        files.Make(pictures + "default_icon.png", static () => Badge.Draw(0));
        for (int i = 0; i < Badge.Count; i++)
        {
            int number = i;
            files.Make($"{pictures}badges/badge{i}.png", () => Badge.Draw(number));
        }

        files.Make("Main/Assets/Models/figure.glb", FigureFile.Make);
        files.Make("Main/Assets/BrennAssets/ModelTemplate/glade.glb", GladeFile.Make);

        SoundContent.AddTo(files);
        WorldContent.AddTo(files);
        files.RemoveOthers();
    }
}
