using System.Collections;
using System.Runtime.CompilerServices;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Writes objects as the JSON that <see cref="StoredReader"/> reads.</summary>
internal sealed class StoredWriter(AssetStore store)
{
    private static readonly JsonSerializerOptions layout = new() { WriteIndented = true, NewLine = "\n", Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    private readonly Dictionary<EngineObject, JsonObject> written = [];
    private readonly Dictionary<EngineObject, string> ids = [];

    public string Write(EngineObject value)
    {
        JsonObject root;
        if (value is SceneObject o)
        {
            root = Shape(o);
            Values(o);
            foreach (var (target, id) in ids)
                written[target].Insert(1, "id", id);
        }
        else
        {
            root = new JsonObject { ["type"] = StoredTypes.NameOf(value.GetType()), ["fields"] = Fields(value) };
        }

        return root.ToJsonString(layout);
    }

    private JsonObject Shape(SceneObject o)
    {
        var (position, rotation, scale) = o.Transform.OwnPose;
        var node = new JsonObject
        {
            ["name"] = o.Name,
            ["active"] = o.OwnActive,
            ["layer"] = Layers.Name(o.Layer) is { Length: > 0 } name ? name : o.Layer,
            ["tag"] = o.Tag,
            ["position"] = Node(position, typeof(Vector3)),
            ["rotation"] = Node(Rotations.ToEuler(rotation), typeof(Vector3)),
            ["scale"] = Node(scale, typeof(Vector3)),
        };
        written.Add(o, node);
        var components = new JsonArray();
        foreach (Component component in o.Components)
        {
            if (component is Transform || component.IsPendingDestroy)
                continue;
            var one = new JsonObject { ["type"] = StoredTypes.NameOf(component.GetType()), ["enabled"] = component.Enabled };
            written.Add(component, one);
            components.Add(one);
        }

        var children = new JsonArray();
        foreach (Transform child in o.Transform.Children)
        {
            if (!child.IsPendingDestroy)
                children.Add(Shape(child.SceneObject));
        }

        node["components"] = components;
        node["children"] = children;
        return node;
    }

    private void Values(SceneObject o)
    {
        foreach (Component component in o.Components)
        {
            if (written.TryGetValue(component, out JsonObject? node))
                node["fields"] = Fields(component);
        }

        foreach (Transform child in o.Transform.Children)
        {
            if (written.ContainsKey(child.SceneObject))
                Values(child.SceneObject);
        }
    }

    private JsonObject Fields(object target)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack();
        var fields = new JsonObject();
        foreach (StoredMember member in StoredPlan.Of(target.GetType()).Members)
            fields[member.Name] = Node(member.Field.GetValue(target), member.Type);
        return fields;
    }

    private JsonNode? Node(object? value, Type type)
    {
        if (value == null || value is EngineObject { IsPendingDestroy: true })
            return null;
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (StoredForms.Of(type) == StoredForm.Converted)
            return JsonSerializer.SerializeToNode(value, type, Json.Options(JsonStyle.Fields));
        switch (value)
        {
            case EngineObject target:
                return Reference(target);
            case string or bool or char or decimal:
                return JsonSerializer.SerializeToNode(value);
            case Enum:
                return value.ToString();
            case LayerSet layers:
                return layers.Bits;
            case Matrix4 matrix:
                return new JsonArray([.. Enumerable.Range(0, 16).Select(i => (JsonNode)matrix[i / 4, i % 4])]);
            case Curve curve:
                return new JsonArray([.. Enumerable.Range(0, curve.Count).Select(i => Node(curve[i], typeof(CurveKey)))]);
            case Gradient gradient:
                return new JsonArray([.. gradient.Keys.Select(key => new JsonArray(key.Time, Node(key.Color, typeof(Color))))]);
            case SignalBase signal:
                return new JsonArray([.. (signal.Bindings ?? [])
                    .Select(binding => new JsonObject { ["target"] = Node(binding.Target, typeof(Component)), ["method"] = binding.Method })]);
            case IList list:
                Type element = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
                return new JsonArray([.. list.Cast<object?>().Select(item => Node(item, element))]);
        }

        if (type.IsPrimitive)
            return Numbers(writer => StoredNumbers.Write(writer, value));
        return NumberForm.Find(type) is { } form ? Numbers(writer => form.Write(writer, value)) : Fields(value);
    }

    private string? Reference(EngineObject target)
    {
        SceneObject? owner = target as SceneObject ?? (target as Component)?.Owner;
        if (owner is not null && written.ContainsKey(owner))
        {
            // A transform has no entry of its own, so refer to its object.
            EngineObject named = target is Transform ? owner : target;
            if (!ids.TryGetValue(named, out string? id))
                ids.Add(named, id = (ids.Count + 1).ToString(System.Globalization.CultureInfo.InvariantCulture));
            return "#" + id;
        }

        string? reference = store.ReferenceTo(owner ?? target);
        if (reference == null)
            Log.Warning($"The reference to {target} is written as null: it comes from no open bundle and is not built in.", target);
        return reference;
    }

    private static JsonNode? Numbers(Action<Utf8JsonWriter> write)
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream))
            write(writer);
        return JsonNode.Parse(stream.GetBuffer().AsSpan(0, (int)stream.Length));
    }
}
