using System.Runtime.CompilerServices;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>Shader property values by id, few enough for a linear search. Overwriting a value doesn't allocate.</summary>
internal sealed class PropertyValues
{
    /// <summary>A shared empty set; never write to it.</summary>
    public static readonly PropertyValues None = new();

    private int[] ids = [];
    private PropertyValue[] values = [];

    public int Count { get; private set; }

    public void Clear()
    {
        for (int i = 0; i < Count; i++)
            values[i].ClearTexture();
        Count = 0;
    }

    /// <summary>Copies a value from another set, including the elements of an array.</summary>
    public void Set(int id, in PropertyValue from)
    {
        ref PropertyValue to = ref GetOrAdd(id, from.Kind);
        if (from.Kind == PropertyKind.Matrices)
            Copy(((Matrix4[])from.Reference!).AsSpan(0, from.Integer), ref to);
        else if (from.Kind == PropertyKind.Vectors)
            Copy(((Vector4[])from.Reference!).AsSpan(0, from.Integer), ref to);
        else
        {
            to.Vector = from.Vector;
            to.Integer = from.Integer;
            to.Reference = from.Kind == PropertyKind.Texture ? from.Reference : to.Reference;
        }
    }

    public void Set(int id, float value) => GetOrAdd(id, PropertyKind.Float).Vector = new(value, 0, 0, 0);

    public void Set(int id, int value)
    {
        ref PropertyValue slot = ref GetOrAdd(id, PropertyKind.Int);
        (slot.Integer, slot.Vector) = (value, new(value, 0, 0, 0));
    }

    public void Set(int id, Vector4 value) => GetOrAdd(id, PropertyKind.Vector).Vector = value;

    public void Set(int id, Color value) => GetOrAdd(id, PropertyKind.Vector).Vector = new(value.R, value.G, value.B, value.A);

    public void Set(int id, Texture? value) => GetOrAdd(id, PropertyKind.Texture).Reference = value;

    public void Set(int id, Matrix4 value) => Set(id, new ReadOnlySpan<Matrix4>(in value));

    public void Set(int id, ReadOnlySpan<Matrix4> value) => Copy(value, ref GetOrAdd(id, PropertyKind.Matrices));

    public void Set(int id, ReadOnlySpan<Vector4> value) => Copy(value, ref GetOrAdd(id, PropertyKind.Vectors));

    /// <summary>A float or vector property; null when it isn't set.</summary>
    public Vector4? GetVector(int id)
    {
        ref PropertyValue value = ref Find(id);
        return Unsafe.IsNullRef(ref value) ? null : value.Vector;
    }

    /// <summary>A texture property; null when it isn't set or the texture was destroyed.</summary>
    public Texture? GetTexture(int id)
    {
        ref PropertyValue value = ref Find(id);
        return !Unsafe.IsNullRef(ref value) && value.Kind == PropertyKind.Texture ? (value.Reference as Texture).OrNull() : null;
    }

    /// <summary>A reference to the property's value, or a null ref when it isn't set.</summary>
    public ref PropertyValue Find(int id)
    {
        int index = ids.AsSpan(0, Count).IndexOf(id);
        if (index < 0)
            return ref Unsafe.NullRef<PropertyValue>();
        return ref values[index];
    }

    public void CopyFrom(PropertyValues other)
    {
        Clear();
        for (int i = 0; i < other.Count; i++)
            Set(other.ids[i], in other.values[i]);
    }

    /// <summary>Whether both sets hold equal values, ignoring the given properties. Arrays and matrices never compare equal.</summary>
    public bool Matches(PropertyValues other, InstanceProperty[] except) => HasAll(other, except) && other.HasAll(this, except);

    private bool HasAll(PropertyValues other, InstanceProperty[] except)
    {
        for (int i = 0; i < other.Count; i++)
        {
            int id = other.ids[i];
            if (Contains(except, id))
                continue;
            ref PropertyValue own = ref Find(id), value = ref other.values[i];
            if (Unsafe.IsNullRef(ref own) || own.Kind != value.Kind || own.Kind is PropertyKind.Vectors or PropertyKind.Matrices || own.Vector != value.Vector)
                return false;
            if (own.Kind == PropertyKind.Texture && !ReferenceEquals(own.Reference, value.Reference))
                return false;
        }

        return true;
    }

    private static bool Contains(InstanceProperty[] properties, int id)
    {
        foreach (InstanceProperty property in properties)
        {
            if (property.Id == id)
                return true;
        }

        return false;
    }

    private static void Copy<T>(ReadOnlySpan<T> from, ref PropertyValue to)
    {
        if (to.Reference is not T[] kept || kept.Length < from.Length)
            to.Reference = kept = new T[from.Length];
        from.CopyTo(kept);
        to.Integer = from.Length;
    }

    private ref PropertyValue GetOrAdd(int id, PropertyKind kind)
    {
        int index = ids.AsSpan(0, Count).IndexOf(id);
        if (index < 0)
        {
            if (Count == ids.Length)
            {
                Array.Resize(ref ids, Math.Max(4, Count * 2));
                Array.Resize(ref values, ids.Length);
            }

            index = Count++;
            ids[index] = id;
        }

        ref PropertyValue value = ref values[index];
        value.ClearTexture();
        value.Kind = kind;
        return ref value;
    }
}

internal enum PropertyKind
{
    Float,
    Int,
    Vector,
    Texture,
    Vectors,
    Matrices,
}

/// <summary>
/// One property value: floats in <see cref="Vector"/>, a texture or an array in <see cref="Reference"/>,
/// an integer or the array's length in <see cref="Integer"/>. The array is kept for reuse by later values.
/// </summary>
internal struct PropertyValue
{
    public PropertyKind Kind;
    public int Integer;
    public Vector4 Vector;
    public object? Reference;

    public void ClearTexture()
    {
        if (Kind == PropertyKind.Texture)
            Reference = null;
    }
}
