using System.Text.Json;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>A file being turned into an asset. Asset readers use it to get the bytes, resolve references and report errors.</summary>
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

    /// <summary>Reads the file. A read error is kept and logged later, by <see cref="Make"/>.</summary>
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

    /// <summary>Wraps in-memory content; the extension of <paramref name="path"/> selects the reader.</summary>
    public AssetFile(AssetStore store, string path, byte[] bytes)
    {
        this.store = store;
        Path = path;
        Bytes = bytes;
        kind = store.Kinds.Of(path);
    }

    /// <summary>The file's path within its bundle or resource folder.</summary>
    public string Path { get; }

    /// <summary>The file name without its extension, which is the default asset name.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);

    public byte[] Bytes { get; }

    /// <summary>The asset created from this file, with its sub-assets.</summary>
    public LoadedAsset Result { get; } = new();

    /// <summary>The paths of the dependencies declared through <see cref="Expect"/>.</summary>
    public IReadOnlyList<string> Expected => expected ?? [];

    /// <summary>Finds the file to which a name in this one refers; null if there is none. Callable on any thread.</summary>
    public (AssetSource Source, string Path)? Find(string name) => store.Find(source, Path[..(Path.LastIndexOf('/') + 1)], name);

    /// <summary>Reads another file; null if not found. Callable on any thread.</summary>
    public byte[]? Read(string name) => Find(name.TrimStart('@')) is var (other, path) ? other.Read(path, ahead: !MainThread.IsCurrent) : null;

    /// <summary>The bytes of a file in the built-in resources, or null. Callable on any thread.</summary>
    public byte[]? ReadBuiltIn(string path) => store.BuiltIns.Index.FindPath(path) is { } found ? store.BuiltIns.Read(found, ahead: false) : null;

    /// <summary>Declares an "@path" dependency during decoding, so that it is decoded in the background too. Callable on any thread.</summary>
    public void Expect(string reference)
    {
        if (reference.StartsWith('@'))
            (expected ??= []).Add(Split(reference).Path);
    }

    /// <summary>Publishes the asset before it is populated, so that circular references back to this file resolve.</summary>
    public void PublishEarly(EngineObject asset) => Result.Asset = asset;

    /// <summary>Resolves "@path", "@path#part" or the built-in "!name". Returns null and warns once if it is missing. Main thread only.</summary>
    public T? Refer<T>(string reference) where T : EngineObject => (T?)Refer(typeof(T), reference);

    /// <summary>Resolves a reference to an asset of <paramref name="type"/>; see <see cref="Refer{T}"/>.</summary>
    public EngineObject? Refer(Type type, string reference)
    {
        var (path, part) = Split(reference);
        LoadedAsset? asset = !reference.StartsWith('!') && Find(path) is var (other, exact) ? other.Get(exact) : null;
        EngineObject? found = reference.StartsWith('!') ? store.BuiltIns.Load(type, path, part) : asset?.As(type, part);
        if (found is null && (missing ??= []).Add(reference))
        {
            Log.Warning($"{Path} refers to {reference}: " + (part is null && asset?.Asset is { } wrong
                ? $"it is a {wrong.GetType().Name}, not a {type.Name}."
                : $"no {type.Name} of that name is in an open bundle or built in."));
        }

        return found;
    }

    /// <summary>Registers a sub-asset, referenced as "@path#name". Sub-assets of different types may share a name. Main thread only.</summary>
    public void AddPart(string name, EngineObject part) => Result.AddPart(name, part);

    /// <summary>Logs an error about an invalid part of this file, which the reader skips.</summary>
    public void Report(string what) => Log.ContentError($"{Path}: {what}");

    /// <summary>Reports the members of a JSON object that its reader doesn't know: misspelt or misplaced ones. Callable on any thread.</summary>
    public void ExpectOnly(JsonElement source, params ReadOnlySpan<string> known)
    {
        foreach (JsonProperty member in source.EnumerateObject())
        {
            if (!known.Contains(member.Name))
                Report($"\"{member.Name}\" has no effect here: there are only {string.Join(", ", known)}.");
        }
    }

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
            Log.ContentError($"{Path}{(source == null ? "" : $" in {source.Label}")} can't be read: {failure.Message}");
    }

    private static (string Path, string? Part) Split(string reference)
    {
        string name = reference[1..];
        int hash = name.IndexOf('#');
        return hash < 0 ? (name, null) : (name[..hash], name[(hash + 1)..]);
    }
}
