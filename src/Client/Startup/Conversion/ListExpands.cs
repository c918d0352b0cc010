/// <summary>Converts lists to vectors and dictionaries.</summary>
public static class ListExpands
{
    public static Vector3 ListToVec3(this List<int> list) => Vector(list, static item => item);

    public static Vector3 ListToVec3(this List<float> list) => Vector(list, static item => item);

    public static Vector3 ListToVec3(this List<double> list) => Vector(list, static item => (float)item);

    public static Vector3 ListToVec3(this List<string> list) => Vector(list, static item => item.SafeToFloat());

    /// <summary>Parses items like "key=value". Invalid items are reported on the standard output and skipped.</summary>
    public static Dictionary<K, V> ToDictionary<K, V>(this List<string> list, Func<string, K> keySelector, Func<string, V> valueSelector, string separtor)
        where K : notnull
    {
        var entries = new Dictionary<K, V>();
        foreach (string item in list)
        {
            if (item.Split(separtor) is not [var key, var value, ..])
            {
                Console.WriteLine($"Invalid format for item: {item}");
                continue;
            }

            try
            {
                entries[keySelector(key)] = valueSelector(value);
            }
            catch (Exception e)
            {
                Console.WriteLine($"Unable to convert item '{item}': {e.Message}");
            }
        }

        return entries;
    }

    private static Vector3 Vector<T>(List<T> list, Func<T, float> number) =>
        list.Count < 3 ? default : new(number(list[0]), number(list[1]), number(list[2]));
}
