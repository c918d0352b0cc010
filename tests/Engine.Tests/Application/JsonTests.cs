using System.Text.Json;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Application;

public sealed class JsonTests
{
    [Fact]
    public void Write_puts_base_class_fields_first_and_keeps_their_names()
    {
        using var host = new HeadlessHost();
        var value = new Derived { Text = "<中𠮷\u3000&'+>\n", Day = DayOfWeek.Tuesday, Any = new object?[] { 1, new SceneObject("left out") } };
        Assert.Equal("""{"First":1,"Text":"<中𠮷　&'+>\n","Day":2,"Any":[1,null],"List":[1]}""", Json.Write(value));
        Assert.Equal("""{"First":1,"Text":"<中𠮷　&'+>\n","Day":2,"Any":[1,null],"List":[1],"Map":{"k":0.5},"Maps":[],"Property":7}""",
            Json.Write(value, JsonStyle.Members));
        Assert.Equal("\"\uFFFD\"", Json.Write("\ud842"));
    }

    [Fact]
    public void Read_converts_mismatched_types_and_tolerates_missing_members()
    {
        Derived read = Json.Read<Derived>("""{"First":"12","Text":3.50,"Unknown":[{}],"Day":"4"}""")!;
        Assert.Equal((12, "3.50", DayOfWeek.Thursday, 1), (read.First, read.Text, read.Day, read.List.Count));
        Assert.Null(Json.Read<Derived>(""));
        Assert.Throws<JsonException>(() => Json.Read<Derived>("""{"First":"""));
        Assert.Throws<JsonException>(() => Json.Read<Derived>("""{"First":"a"}"""));
        Assert.Throws<JsonException>(() => Json.Read<Derived>("""{"Day":3000000000}"""));
        Assert.Equal((5, 1), (Json.Read<Hidden>("{}")!.Kept, Json.Read<Hidden>("""{"Needed":1}""")!.Needed));
        var free = (Dictionary<string, object?>)Json.Read<object>("""{"a":[1,2.5,"x",true,null]}""")!;
        Assert.Equal([1L, 2.5, "x", true, null], (List<object?>)free["a"]!);
    }

    [Theory]
    [InlineData(@"\ud83d", "\ufffd")]
    [InlineData(@"\uDE00x", "\ufffdx")]
    [InlineData(@"\ud83d\ud83d\ude00", "\ufffd\ud83d\ude00")]
    [InlineData("<", "\ufffd")]
    [InlineData(@"\\ud83d", @"\ud83d")]
    public void Unpaired_surrogates_become_replacement_characters(string written, string read)
    {
        // The test runner itself can't pass an unpaired surrogate on.
        string json = $$"""{"{{written}}":"{{written}}"}""".Replace('<', '\ud83d');
        KeyValuePair<string, string> expected = new(read, read);
        Assert.Equal(expected, Assert.Single(Json.Read<Dictionary<string, string>>(json, JsonStyle.Members)!));
        Assert.Equal(expected, Assert.Single(Json.ReadReceived<Dictionary<string, string>>(json, JsonStyle.Members)!));
        Assert.Equal(read, Json.ParseReceived(json)![read]!.ToString());
    }

    [Theory]
    [InlineData("null", 1)]
    [InlineData("\"\"", 1)]
    [InlineData("3.0", 3)]
    [InlineData("3e0", 3)]
    [InlineData("\"3.0\"", 3)]
    [InlineData("true", 1)]
    [InlineData("3.5", 1, true)]
    [InlineData("3000000000", 1, true)]
    [InlineData("{}", 1, true)]
    public void A_received_number_is_read_as_it_was_meant_or_left_out(string written, int read, bool isLogged = false)
    {
        using var host = new HeadlessHost();
        Derived record = Json.ReadReceived<Derived>($$"""{"First":{{written}},"Text":"a","Day":{{written}}}""")!;
        Assert.Equal((read, "a", read == 3 ? DayOfWeek.Wednesday : written == "true" ? DayOfWeek.Sunday : default), (record.First, record.Text, record.Day));
        Assert.Equal(isLogged, host.Entries.Any(entry => entry.Text.Contains("Derived.First = " + written)));
    }

    [Fact]
    public void An_unreadable_element_costs_only_itself()
    {
        using var host = new HeadlessHost();
        const string record = """{"First":2,"List":[1,"x",null,"2"],"Map":{"a":null,"b":{},"c":"0.5"},"Any":[1.0,null,{"a":2.5}]}""";
        List<Derived> list = Json.ReadReceived<List<Derived>>($"[null,1,{record},[],{record},]", JsonStyle.Members)!;
        Assert.Equal(2, list.Count);
        Assert.Equal([1, 2], list[0].List);
        Assert.Equal(new() { ["a"] = 0, ["c"] = 0.5 }, list[0].Map);
        Assert.Equal("""[1,null,{"a":2.5}]""", Json.Write(list[0].Any));
        Assert.Single(host.Entries, entry => entry.Text.Contains("9 unreadable"));

        Assert.Equal([1, 3], Json.ReadReceived<Dictionary<int, int[]>>("""{"x":[1],"2.0":[1,{},3]}""", JsonStyle.Members)![2]);
        Assert.Equal((0, 0), Json.ReadReceived<Derived>("""{"List":{},"Map":[]}""", JsonStyle.Members) is { } empty ? (empty.List.Count, empty.Map.Count) : default);
        Assert.Equal([null], Json.ReadReceived<Dictionary<string, Derived?>>("""{"a":7}""", JsonStyle.Members)!.Values);
        Assert.Null(Json.ReadReceived<Derived>("null"));
        Assert.Throws<JsonException>(() => Json.ReadReceived<Derived>("[]"));
        Assert.ThrowsAny<JsonException>(() => Json.ReadReceived<Derived>("""{"First":"""));
    }

    private class Base
    {
        public int First = 1;
    }

    private sealed class Derived : Base
    {
        public string? Text;
        public DayOfWeek Day;
        public object? Any;
        public List<int> List = [1];
        public SceneObject? Scene;
        public Dictionary<string, double> Map = new() { ["k"] = 0.5 };
        public List<IDictionary<string, double>> Maps = [];
        public int Property { get; set; } = 7;
        public int ReadOnly => 8;
    }

    private sealed class Hidden
    {
        public int Kept = 5;
        public required int Needed;

        private Hidden() { }
    }
}
