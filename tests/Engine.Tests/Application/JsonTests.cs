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
