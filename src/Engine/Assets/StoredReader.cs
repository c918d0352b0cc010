using System.Collections;
using System.Globalization;
using System.Text.Json;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Deserializes one content file in two passes: first it creates all objects, then it sets their values, so references resolve.</summary>
internal sealed class StoredReader(AssetFile file)
{
    // Objects by id. Null marks a component that couldn't be created; that error has already been logged.
    private readonly Dictionary<string, EngineObject?> named = [];
    private readonly List<(EngineObject Target, JsonElement Fields)> unfilled = [];

    /// <summary>Creates a hierarchy, as a template or as still inactive scene objects. `Fill()` sets the components' values.</summary>
    public SceneObject Tree(JsonElement root, bool isTemplate) => Object(root, null, isTemplate);

    /// <summary>Sets the stored values of all components created so far.</summary>
    public void Fill()
    {
        foreach (var (target, fields) in unfilled)
            Fill(target, fields);
        unfilled.Clear();
    }

    /// <summary>Sets one object's stored members from JSON. Unknown and invalid members are logged and skipped.</summary>
    public void Fill(object target, JsonElement fields)
    {
        Type type = target.GetType();
        StoredPlan plan = StoredPlan.Of(type);
        var given = new JsonElement[plan.Members.Count];
        if (fields.ValueKind == JsonValueKind.Object)
        {
            foreach (JsonProperty member in fields.EnumerateObject())
            {
                int number = plan.NumberOf(member.Name);
                if (number < 0)
                    file.Report(type.GetMember(member.Name).Length == 0
                        ? $"{type.Name} has no field \"{member.Name}\"."
                        : $"{type.Name}.{member.Name} isn't stored: make it a public field or mark it [Stored]. "
                            + "A class or struct of yours in it needs [Stored], too; dictionaries and dates can't be stored.");
                else
                    given[number] = member.Value;
            }
        }
        else if (fields.ValueKind != JsonValueKind.Undefined)
        {
            file.Report($"The values of a {type.Name} can't be {fields.GetRawText()}.");
        }

        for (int i = 0; i < given.Length; i++)
            Fill(target, plan.Members[i], given[i]);
    }

    private void Fill(object target, StoredMember member, JsonElement value)
    {
        StoredForm form = StoredForms.Of(member.Type);
        bool isGiven = value.ValueKind != JsonValueKind.Undefined;
        // Omitted members keep their constructor values, except that null strings, lists and signals become empty ones.
        if (!isGiven && form is not (StoredForm.Record or StoredForm.Text or StoredForm.Array or StoredForm.List or StoredForm.Signal))
            return;
        object? before = form == StoredForm.Record || !isGiven ? member.Field.GetValue(target) : null, after = before;
        try
        {
            if (isGiven)
                after = Read(value, member.Type, before);
            else if (form == StoredForm.Record && before != null)
                after = Record(value, member.Type, before);
        }
        catch (Exception e)
        {
            file.Report($"{target.GetType().Name}.{member.Name} can't be {(isGiven ? value.GetRawText() : "filled")}: {e.Message}");
            after = member.Field.GetValue(target);
        }

        after ??= Empty(member.Type);
        if (isGiven || !ReferenceEquals(before, after))
            member.Field.SetValue(target, after);
    }

    private SceneObject Object(JsonElement source, Transform? parent, bool isTemplate)
    {
        if (source.ValueKind != JsonValueKind.Object)
            throw new JsonException("An object was expected.");
        var made = new SceneObject("", parent, isTemplate, isHeld: parent is null && !isTemplate);
        Vector3 position = default, scale = Vector3.One;
        Quaternion rotation = Quaternion.Identity;
        JsonElement components = default, children = default;
        foreach (JsonProperty member in source.EnumerateObject())
        {
            JsonElement value = member.Value;
            try
            {
                switch (member.Name)
                {
                    case "name":
                        made.Name = value.GetString()!;
                        break;
                    case "id":
                        Name(value.GetString()!, made);
                        break;
                    case "active":
                        made.SetActiveQuietly(value.GetBoolean());
                        break;
                    case "layer":
                        made.Layer = Layer(value);
                        break;
                    case "tag":
                        made.Tag = value.GetString() ?? "";
                        break;
                    case "position":
                        position = (Vector3)Read(value, typeof(Vector3), null)!;
                        break;
                    case "rotation":
                        rotation = Rotation(value);
                        break;
                    case "scale":
                        scale = (Vector3)Read(value, typeof(Vector3), null)!;
                        break;
                    case "components":
                        components = List(value);
                        break;
                    case "children":
                        children = List(value);
                        break;
                    default:
                        file.Report($"Unknown object property \"{member.Name}\".");
                        break;
                }
            }
            catch (Exception e)
            {
                file.Report($"\"{member.Name}\" of an object can't be {value.GetRawText()}: {e.Message}");
            }
        }

        var matched = new HashSet<Component> { made.Transform };
        foreach (JsonElement component in Items(components))
        {
            try
            {
                Add(made, component, matched);
            }
            catch (Exception e)
            {
                file.Report($"Invalid component {component.GetRawText()}: {e.Message}");
            }
        }

        // Set the pose after adding the components, so that a UI rectangle doesn't adopt it as its own position.
        made.Transform.SetLocalPoseQuietly(position, rotation, scale);
        foreach (JsonElement child in Items(children))
        {
            if (child.ValueKind == JsonValueKind.Object)
                Object(child, made.Transform, isTemplate);
            else
                file.Report($"An object was expected: {child.GetRawText()}");
        }

        return made;
    }

    private void Name(string id, EngineObject? target)
    {
        if (!named.TryAdd(id, target))
            file.Report($"Two objects or components have the id \"{id}\"; references to it mean the last one.");
        named[id] = target;
    }

    private void Add(SceneObject owner, JsonElement source, HashSet<Component> matched)
    {
        string name = source.GetProperty("type").GetString() ?? "";
        string? id = source.TryGetProperty("id", out JsonElement value) ? value.GetString() : null;
        if (id != null)
            Name(id, null);
        if (StoredTypes.Find(name, typeof(Component)) is not { } type)
        {
            file.Report($"There is no component class \"{name}\".");
            return;
        }

        // Reuse a component that another one added as a dependency, as a UI graphic does with its rectangle.
        Component? component = owner.Components.Find(existing => existing.GetType() == type && !matched.Contains(existing));
        if (component is null)
        {
            if (owner.WhyCannotAdd(type) is { } why)
            {
                file.Report(why);
                return;
            }

            try
            {
                component = owner.Attach(ComponentKind.Of(type).Make());
            }
            catch (Exception e)
            {
                Log.Exception(e, owner);
                return;
            }
        }

        matched.Add(component);
        file.ExpectOnly(source, "type", "id", "enabled", "fields");
        unfilled.Add((component, source.TryGetProperty("fields", out JsonElement fields) ? fields : default));
        if (id != null)
            named[id] = component;
        if (source.TryGetProperty("enabled", out JsonElement enabled))
            component.SetEnabledQuietly(enabled.GetBoolean());
    }

    private object? Read(JsonElement value, Type type, object? before)
    {
        if (value.ValueKind == JsonValueKind.Null)
            return type.IsValueType && Nullable.GetUnderlyingType(type) == null ? throw new FormatException("The value can't be null.") : null;
        type = Nullable.GetUnderlyingType(type) ?? type;
        return StoredForms.Of(type) switch
        {
            StoredForm.Reference => Refer(type, value.GetString()!),
            StoredForm.Converted => value.Deserialize(type, Json.Options(JsonStyle.Fields)),
            StoredForm.Text => value.GetString(),
            StoredForm.Boolean => value.GetBoolean(),
            StoredForm.Character => value.GetString() is [char one] ? one : throw new FormatException("A single character was expected."),
            StoredForm.Enumeration => value.ValueKind == JsonValueKind.String ? Enum.Parse(type, value.GetString()!) : Enum.ToObject(type, value.GetInt64()),
            StoredForm.Number => Number(value, type),
            StoredForm.Numbers => NumberForm.Find(type)!.Read(value),
            StoredForm.Matrix => Matrix(value),
            StoredForm.Layers => value.ValueKind == JsonValueKind.Number ? new LayerSet(value.GetInt32()) : Layers(value),
            StoredForm.Curve => new Curve([.. value.EnumerateArray().Select(key => (CurveKey)Read(key, typeof(CurveKey), null)!)]),
            StoredForm.Gradient => GradientOf(value),
            StoredForm.Signal => SignalOf(value, type),
            StoredForm.Array => ListOf(value, type.GetElementType()!, count => Array.CreateInstance(type.GetElementType()!, count)),
            StoredForm.List => ListOf(value, type.GetGenericArguments()[0], _ => (IList)StoredPlan.Of(type).Make()),
            _ => Record(value, type, before),
        };
    }

    private EngineObject? Refer(Type type, string reference)
    {
        if (!reference.StartsWith('#'))
            return reference is ['@' or '!', _, ..] ? file.Refer(type, reference) : throw new FormatException("A reference must begin with #, @ or !.");
        if (!named.TryGetValue(reference[1..], out EngineObject? existing))
            throw new FormatException("Nothing in the file has that id.");
        if (existing is null || type.IsInstanceOfType(existing))
            return existing;
        return (existing as SceneObject)?.Get(type) ?? throw new FormatException($"The target is not a {type.Name} and has no such component.");
    }

    private static object Number(JsonElement value, Type type)
    {
        if (type == typeof(decimal))
            return value.GetDecimal();
        if (type == typeof(ulong))
            return value.GetUInt64();
        if (type == typeof(float) || type == typeof(double))
            return Convert.ChangeType(StoredNumbers.Read(value), type, CultureInfo.InvariantCulture);
        long integer = value.TryGetInt64(out long whole) ? whole : (long)checked((decimal)Whole(value.GetDouble()));
        return Convert.ChangeType(integer, type, CultureInfo.InvariantCulture);
    }

    private static double Whole(double number) => Math.Floor(number) == number ? number : throw new FormatException("An integer was expected.");

    private static Matrix4 Matrix(JsonElement value)
    {
        Matrix4 matrix = default;
        if (value.GetArrayLength() != 16)
            throw new FormatException("A matrix takes 16 numbers, row by row.");
        for (int i = 0; i < 16; i++)
            matrix[i / 4, i % 4] = value[i].GetSingle();
        return matrix;
    }

    /// <summary>Three Euler angles in degrees, or the four numbers of a quaternion.</summary>
    private Quaternion Rotation(JsonElement value) => value.GetArrayLength() == 4
        ? (Quaternion)Read(value, typeof(Quaternion), null)!
        : Rotations.FromEuler((Vector3)Read(value, typeof(Vector3), null)!);

    private int Layer(JsonElement value)
    {
        int layer = value.ValueKind == JsonValueKind.Number ? value.GetInt32() : Scene.Layers.Number(value.GetString()!);
        return layer is >= 0 and < 32 ? layer : throw new FormatException("There is no such layer.");
    }

    private LayerSet Layers(JsonElement names)
    {
        int bits = 0;
        foreach (JsonElement name in names.EnumerateArray())
            bits |= 1 << Layer(name);
        return new(bits);
    }

    private Gradient GradientOf(JsonElement value)
    {
        var gradient = new Gradient();
        foreach (JsonElement key in value.EnumerateArray())
            gradient.Keys.Add((key[0].GetSingle(), (Color)Read(key[1], typeof(Color), null)!));
        return gradient;
    }

    private SignalBase SignalOf(JsonElement value, Type type)
    {
        var signal = (SignalBase)StoredPlan.Of(type).Make();
        signal.Bindings = [];
        foreach (JsonElement binding in value.EnumerateArray())
        {
            string method = binding.GetProperty("method").GetString() ?? "";
            string? reference = binding.GetProperty("target").GetString();
            EngineObject? target = reference is null ? null : Refer(typeof(EngineObject), reference);
            bool isKnown = target is not null;
            // If the target is a scene object, bind to its first component that has the method.
            if (target is SceneObject o)
                target = o.Components.Find(HasMethod);
            if (isKnown && (target is null || !HasMethod(target)))
                file.Report($"{reference} has no method \"{method}\" for a signal to call.");
            signal.Bindings.Add(new((Component?)target, method));

            bool HasMethod(EngineObject component) => CallsByName.Named(component.GetType(), method).Length > 0;
        }

        return signal;
    }

    private IList ListOf(JsonElement value, Type element, Func<int, IList> make)
    {
        IList list = make(value.GetArrayLength());
        int i = 0;
        foreach (JsonElement item in value.EnumerateArray())
        {
            object? read = Read(item, element, null) ?? Empty(element);
            if (list.IsFixedSize)
                list[i++] = read;
            else
                list.Add(read);
        }

        return list;
    }

    /// <summary>Reads a nested record into a copy of the constructor's value, since that instance may be shared.</summary>
    private object Record(JsonElement value, Type type, object? before)
    {
        if (value.ValueKind is not (JsonValueKind.Object or JsonValueKind.Undefined))
            throw new FormatException("An object was expected.");
        object record = type.IsValueType ? Activator.CreateInstance(type)! : StoredPlan.Of(type).Make();
        if (before != null)
            StoredPlan.Of(type).Copy(before, record);
        Fill(record, value);
        return record;
    }

    private static object? Empty(Type type) => StoredForms.Of(type) switch
    {
        StoredForm.Text => "",
        StoredForm.Array => Array.CreateInstance(type.GetElementType()!, 0),
        StoredForm.List or StoredForm.Signal => StoredPlan.Of(type).Make(),
        _ => null,
    };

    private static JsonElement List(JsonElement value) => value.ValueKind == JsonValueKind.Array ? value : throw new FormatException("An array was expected.");

    private static IEnumerable<JsonElement> Items(JsonElement list) => list.ValueKind == JsonValueKind.Array ? list.EnumerateArray() : [];
}
