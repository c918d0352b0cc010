using System.Globalization;

namespace QUON.Common;

/// <summary>A version number of two to four parts. A missing part sorts before 0, so 1.2 is less than 1.2.0.</summary>
public sealed class Version : ICloneable, IComparable, IComparable<Version>, IEquatable<Version>
{
    private const string OutOfRange = "ArgumentOutOfRange_Version";

    public Version() { }

    public Version(string version)
    {
        Version parsed = Parse(version);
        Major = parsed.Major;
        Minor = parsed.Minor;
        Build = parsed.Build;
        Revision = parsed.Revision;
    }

    public Version(int major, int minor)
    {
        ThrowIfNegative(major, minor, 0, 0);
        (Major, Minor) = (major, minor);
    }

    public Version(int major, int minor, int build)
    {
        ThrowIfNegative(major, minor, build, 0);
        Major = major;
        Minor = minor;
        Build = build;
    }

    public Version(int major, int minor, int build, long revision)
    {
        ThrowIfNegative(major, minor, build, revision);
        Major = major;
        Minor = minor;
        Build = build;
        Revision = revision;
    }

    private Version(Version other)
    {
        Major = other.Major;
        Minor = other.Minor;
        Build = other.Build;
        Revision = other.Revision;
    }

    public int Major { get; private init; }

    public int Minor { get; private init; }

    public int Build { get; private init; } = -1;

    public long Revision { get; private init; } = -1;

    public short MajorRevision => (short)(Revision >> 16);

    public short MinorRevision => (short)(Revision & 0xFFFF);

    public static bool operator ==(Version? v1, Version? v2) => v1 is null ? v2 is null : v1.Equals(v2);

    public static bool operator !=(Version? v1, Version? v2) => !(v1 == v2);

    public static bool operator <(Version? v1, Version? v2)
    {
        ArgumentNullException.ThrowIfNull(v1);
        return v1.CompareTo(v2) < 0;
    }

    public static bool operator <=(Version? v1, Version? v2)
    {
        ArgumentNullException.ThrowIfNull(v1);
        return v1.CompareTo(v2) <= 0;
    }

    public static bool operator >(Version? v1, Version? v2) => v2 < v1;

    public static bool operator >=(Version? v1, Version? v2) => v2 <= v1;

    public static Version Parse(string input)
    {
        ArgumentNullException.ThrowIfNull(input);
        string[] parts = input.Split('.');
        if (parts.Length is < 2 or > 4)
            throw new ArgumentException("Arg_VersionString");
        return new Version
        {
            Major = Part(parts[0], "version"),
            Minor = Part(parts[1], "version"),
            Build = parts.Length > 2 ? Part(parts[2], "build") : -1,
            Revision = parts.Length > 3 ? NonNegative(long.Parse(parts[3], NumberStyles.Integer, CultureInfo.InvariantCulture), "revision") : -1,
        };
    }

    public static bool TryParse(string? input, [NotNullWhen(true)] out Version? result)
    {
        try
        {
            result = input == null ? null : Parse(input);
        }
        catch (Exception e) when (e is ArgumentException or FormatException or OverflowException)
        {
            result = null;
        }

        return result is not null;
    }

    public object Clone() => new Version(this);

    public int CompareTo(object? version) => version switch
    {
        null => 1,
        Version other => CompareTo(other),
        _ => throw new ArgumentException("Arg_MustBeVersion"),
    };

    public int CompareTo(Version? value)
    {
        if (value is null)
            return 1;
        int order = Major.CompareTo(value.Major);
        if (order == 0)
            order = Minor.CompareTo(value.Minor);
        if (order == 0)
            order = Build.CompareTo(value.Build);
        return order != 0 ? order : Revision.CompareTo(value.Revision);
    }

    public override bool Equals(object? obj) => Equals(obj as Version);

    public bool Equals(Version? obj) => obj is not null && CompareTo(obj) == 0;

    public override int GetHashCode() => (Major & 0xF) << 28 | (Minor & 0xFF) << 20 | (Build & 0xFF) << 12 | (int)(Revision & 0xFFF);

    public override string ToString() => ToString(Build == -1 ? 2 : Revision == -1 ? 3 : 4);

    /// <summary>Formats the first <paramref name="fieldCount"/> parts. Throws if the version has fewer.</summary>
    public string ToString(int fieldCount)
    {
        int present = Build == -1 ? 2 : Revision == -1 ? 3 : 4;
        if (fieldCount < 0 || fieldCount > present)
            throw new ArgumentException("ArgumentOutOfRange_Bounds_Lower_Upper", nameof(fieldCount));
        long[] parts = [Major, Minor, Build, Revision];
        return string.Join('.', parts[..fieldCount]);
    }

    private static int Part(string text, string name) => (int)NonNegative(int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture), name);

    private static long NonNegative(long value, string name) => value >= 0 ? value : throw new ArgumentOutOfRangeException(name, OutOfRange);

    private static void ThrowIfNegative(int major, int minor, int build, long revision)
    {
        if (major < 0 || minor < 0 || build < 0 || revision < 0)
            throw new ArgumentOutOfRangeException(nameof(major), OutOfRange);
    }
}
