/*
 * Turns a JSON array into a boxed struct by writing its numbers straight over the struct's memory.
 * A table built once maps each supported type to its form, and a type outside it yields null.
 * Array order is therefore the struct's field order in memory, so reordering fields changes how
 * stored content is read.
 */
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Engine.Assets;

/// <summary>Reads structs of same-typed numbers, such as vectors and colours, as JSON arrays.</summary>
internal abstract class NumberForm
{
    private static readonly Dictionary<Type, NumberForm> forms = new NumberForm[]
    {
        new Of<Vector2, float>(), new Of<Vector3, float>(), new Of<Vector4, float>(), new Of<Quaternion, float>(), new Of<Plane, float>(),
        new Of<Matrix4x4, float>(), new Of<Color, float>(), new Of<Color32, byte>(), new Of<Rect, float>(), new Of<Int2, int>(), new Of<IntRect, int>(),
        new Of<Box, float>(), new Of<Ray, float>(), new Of<CurveKey, float>(least: 2),
    }.ToDictionary(form => form.Type);

    protected abstract Type Type { get; }

    public static NumberForm? Find(Type type) => forms.GetValueOrDefault(type);

    public abstract object Read(JsonElement numbers);

    /// <summary>
    /// By default only the exact count passes, as no count reaches int.MaxValue. A smaller minimum
    /// permits shorter arrays, whose missing trailing fields stay zero.
    /// </summary>
    private sealed class Of<T, N>(int least = int.MaxValue) : NumberForm where T : unmanaged where N : unmanaged, INumber<N>
    {
        protected override Type Type => typeof(T);

        public override object Read(JsonElement numbers)
        {
            T value = default;
            Span<N> parts = MemoryMarshal.Cast<T, N>(new Span<T>(ref value));
            int count = numbers.GetArrayLength();
            if (count != parts.Length && (count < least || count > parts.Length))
                throw new FormatException($"{typeof(T).Name} takes {parts.Length} numbers.");
            int i = 0;
            // The checked conversion throws for an integer out of range, such as 300 for a byte,
            // and cuts off fractions.
            foreach (JsonElement number in numbers.EnumerateArray())
                parts[i++] = N.CreateChecked(StoredNumbers.Read(number));
            return value;
        }
    }
}

/// <summary>Reads numbers in content files. NaN and infinity are stored as strings, since JSON has no numbers for them.</summary>
internal static class StoredNumbers
{
    /// <summary>
    /// Any other string falls through to GetDouble, which throws.
    /// </summary>
    public static double Read(JsonElement number) => number.ValueKind == JsonValueKind.String && number.GetString() is "Infinity" or "-Infinity" or "NaN"
        ? double.Parse(number.GetString()!, System.Globalization.CultureInfo.InvariantCulture)
        : number.GetDouble();
}
