using System.Numerics;
using System.Text;
using System.Text.Json.Nodes;
using Engine.Animation;
using Engine.Maths;

namespace Builder.Models;

/// <summary>Writes the engine's stored text.</summary>
internal static class TemplateJson
{
    public static BonePose Identity { get; } = new(Vector3.Zero, Quaternion.Identity, Vector3.One);

    public static JsonObject Object(string name, BonePose pose)
    {
        var (position, rotation, scale) = pose;
        return new()
        {
            ["name"] = name,
            ["position"] = Numbers(position.X, position.Y, position.Z),
            ["rotation"] = Numbers(rotation.X, rotation.Y, rotation.Z, rotation.W),
            ["scale"] = Numbers(scale.X, scale.Y, scale.Z),
            ["components"] = new JsonArray(),
            ["children"] = new JsonArray(),
        };
    }

    public static JsonObject Typed<T>(JsonObject fields) => new() { ["type"] = typeof(T).FullName, ["fields"] = fields };

    public static void AddComponent<T>(this JsonObject owner, JsonObject fields) => owner["components"]!.AsArray().Add(Typed<T>(fields));

    public static JsonObject AddChild(this JsonObject parent, JsonObject child)
    {
        parent["children"]!.AsArray().Add(child);
        return child;
    }

    public static JsonArray Array<T>(IEnumerable<T> items, Func<T, JsonNode?> write) => new([.. items.Select(write)]);

    public static JsonArray Numbers(params float[] numbers) => Array(numbers, number => number);

    public static JsonArray Numbers(Matrix4 matrix) => Array(Enumerable.Range(0, 16), i => MathF.Round(matrix[i / 4, i % 4], 5));

    public static JsonArray Numbers(Box box) => Numbers(box.Center.X, box.Center.Y, box.Center.Z, box.Extents.X, box.Extents.Y, box.Extents.Z);

    public static SourceFile ToFile(this JsonObject root, string path) => SourceFile.Made(path, Encoding.UTF8.GetBytes(root.ToJsonString()));
}
