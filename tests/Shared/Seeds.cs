namespace Tests.Shared;

/// <summary>The seeds of a test with random calls: a few fixed ones, or as many as the environment variable RANDOM_SEEDS says.</summary>
internal static class Seeds
{
    /// <summary>For <c>[MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]</c>: each seed becomes a case, so that a failure names it.</summary>
    public static TheoryData<int> Few => [.. Enumerable.Range(1, Count(3))];

    /// <summary>For tests that run all seeds in one case, because each takes only milliseconds.</summary>
    public static IEnumerable<int> Many(int usual) => Enumerable.Range(1, Count(usual));

    private static int Count(int usual) => int.TryParse(Environment.GetEnvironmentVariable("RANDOM_SEEDS"), out int count) ? count : usual;
}
