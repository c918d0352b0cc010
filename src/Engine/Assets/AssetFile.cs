using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>A file on its way to an asset, and the road from it to others.</summary>
internal sealed class AssetFile
{
    private readonly AssetSource? source;
    private readonly AssetStore store;
    private readonly AssetKind kind;
    private HashSet<string>? missing;
    private List<string>? expected;
    private object? decoded;
    private Exception? failure;
    private bool isDecoded;

    /// <summary>Reads the bytes; a failure shows when the asset is made.</summary>
    public AssetFile(AssetSource source, string path, bool ahead) : this(source.Store, path, [])
    {
        this.source = source;
        try
        {
            Bytes = source.Read(path, ahead);
        }
        catch (Exception e)
        {
            failure = e;
        }
    }

    /// <summary>A text that comes from no file.</summary>
    public AssetFile(AssetStore store, string path, byte[] bytes)
    {
        this.store = store;
        Path = path;
        Bytes = bytes;
        kind = store.Kinds.Of(path);
    }

    /// <summary>Its path in the bundle.</summary>
    public string Path { get; }

    /// <summary>The file name without ending: the name of most assets.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);

    public byte[] Bytes { get; }

    /// <summary>The bytes as UTF-8.</summary>
    public string Text => TextAsset.Decode(Bytes);

    /// <summary>What it became.</summary>
    public LoadedAsset Result { get; } = new();

    /// <summary>The files that it will refer to.</summary>
    public IReadOnlyList<string> Expected => expected ?? [];

    /// <summary>The bytes of another file: one beside this one, or any that "@path" names. Null when there is none. On any thread.</summary>
    public byte[]? Read(string name)
    {
        string plain = name.TrimStart('@');
        string folder = Path[..(Path.LastIndexOf('/') + 1)];
        if (source?.Index.Find(folder + plain, Likeness.Exact) is { } beside)
            return source.Read(beside, ahead: !MainThread.IsCurrent);
        return store.Find(source, plain) is var (other, path) ? other.Read(path, ahead: !MainThread.IsCurrent) : null;
    }

    /// <summary>The bytes of a file in the built-in resources, or null. Callable on any thread.</summary>
    public byte[]? ReadBuiltIn(string path) => store.BuiltIns.Index.Find(path, Likeness.Exact) is { } found ? store.BuiltIns.Read(found, ahead: false) : null;

    /// <summary>Said while decoding: this "@path" will be referred to, so it is decoded ahead. On any thread.</summary>
    public void Expect(string reference)
    {
        if (reference.StartsWith('@'))
            (expected ??= []).Add(Split(reference).Path);
    }

    /// <summary>Said by a reader that fills the object afterwards: files that refer back to this one find it already.</summary>
    public void Announce(EngineObject asset) => Result.Asset = asset;

    /// <summary>What "@path", "@path#part" or "!name" stands for; null and one warning when it can't be found. On the main thread.</summary>
    public T? Refer<T>(string reference) where T : EngineObject => (T?)Refer(typeof(T), reference);

    /// <summary>The same for a type known at run time.</summary>
    public EngineObject? Refer(Type type, string reference)
    {
        var (path, part) = Split(reference);
        EngineObject? found = reference.StartsWith('!') ? store.BuiltIns.Load(type, path, part)
            : store.Find(source, path) is var (other, exact) ? other.Get(exact).As(type, part)
            : null;
        if (found is null && (missing ??= []).Add(reference))
            Log.Warning($"{Path} refers to {reference}: no {type.Name} of that name is in an open bundle or built in.");
        return found;
    }

    /// <summary>Something in this file that others reach by "@path#name". Names count for each type apart. On the main thread.</summary>
    public void AddPart(string name, EngineObject part) => Result.AddPart(name, part);

    /// <summary>One error entry about something in this file that is left out.</summary>
    public void Report(string what) => Log.Error($"{Path}: {what}");

    public void Decode()
    {
        if (isDecoded || failure != null)
            return;
        isDecoded = true;
        try
        {
            decoded = kind.Decode?.Invoke(this);
        }
        catch (Exception e)
        {
            failure = e;
        }
    }

    public void Make()
    {
        Decode();
        try
        {
            if (failure == null)
            {
                EngineObject asset = kind.Make(this, decoded);
                if (asset.Name.Length == 0)
                    asset.Name = Name;
                Result.Asset = asset;
            }
        }
        catch (Exception e)
        {
            failure = e;
            Result.Destroy();
            Result.Asset = null;
        }

        decoded = null;
        if (failure != null && source is not { IsClosed: true })
            Log.Error($"{Path}{(source == null ? "" : $" in {source.Label}")} can't be read: {failure.Message}");
    }

    private static (string Path, string? Part) Split(string reference)
    {
        string name = reference[1..];
        int hash = name.IndexOf('#');
        return hash < 0 ? (name, null) : (name[..hash], name[(hash + 1)..]);
    }
}
