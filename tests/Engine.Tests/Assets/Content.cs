using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Assets;
using Engine.Scene;

namespace Engine.Tests.Assets;

/// <summary>Small bundles for tests.</summary>
internal static class Content
{
    public static string Write(string folder, string name, params (string Path, string Text)[] entries)
    {
        string path = folder + "/" + name;
        Bundle.Write(path, entries.Select(entry => (entry.Path, Encoding.UTF8.GetBytes(entry.Text))));
        return path;
    }
}

/// <summary>A data object with a member of every stored kind.</summary>
public class Everything : DataObject
{
    public int Whole = 7;
    public float Fraction;
    public string Text = null!;
    public Kind Kind;
    public Vector3 Place;
    public Color32 Tint;
    public Matrix4 Matrix = Matrix4.Identity;
    public LayerSet Shows;
    public Curve Curve = null!;
    public Gradient Gradient = null!;
    public List<int> Numbers = null!;
    public string[] Words = null!;
    public Part Part = new() { Weight = 3 };
    public Part[] Parts = null!;
    public TextAsset File = null!;
    public Everything Other = null!;
    public float? Maybe;
    public Amount Price;
    [Stored] private string hidden = "constructor";
    [NotStored] public string Summary = null!;

    public string Hidden => hidden;

    protected override void OnLoaded() => Summary = $"{Whole} {Text} {Part.Weight}";
}

public enum Kind
{
    None,
    Round = 4,
}

/// <summary>Needs no [Stored] attribute, because it has a JSON converter.</summary>
[JsonConverter(typeof(Converter))]
public readonly record struct Amount(int Cents)
{
    private sealed class Converter : JsonConverter<Amount>
    {
        public override Amount Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            new(int.Parse(reader.GetString()!.Replace(".", "")));
        public override void Write(Utf8JsonWriter writer, Amount value, JsonSerializerOptions options) =>
            writer.WriteStringValue($"{value.Cents / 100}.{value.Cents % 100:00}");
    }
}

[Stored]
public class Part
{
    public int Weight = 1;
    public string Label = null!;
    public Vector2 Size = Vector2.One;
}

public class Panel : StageBehaviour
{
    public SceneObject Group = null!;
    public Panel Next = null!;
    public Transform Place = null!;
    public Signal Opened = new();
    public TextAsset Note = null!;
    public List<string> Names = null!;
    [NotStored] public string Seen = "";

    protected override void OnCreated() => Seen += $"created {Names.Count} {Group?.Name};";
    protected override void OnStarted() => Seen += "started;";

    private void Show() => Seen += "shown;";
}
