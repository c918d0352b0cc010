using System.Text.Json;
using Engine.Application;
using Engine.Scene;

namespace Engine.Tests.Application;

public sealed class JsonTests
{
    [Fact]
    public void Fields_come_base_first_with_exact_names()
    {
        var value = new Derived { Text = "<中&'+>", Day = DayOfWeek.Tuesday };
        Assert.Equal("""{"First":1,"Text":"<中&'+>","Day":2,"Missing":null,"List":[1]}""", Json.Write(value));
        Assert.Equal("""{"First":1,"Text":"<中&'+>","Day":2,"Missing":null,"List":[1],"Map":{"k":0.5},"Property":7}""", Json.Write(value, JsonStyle.Members));
    }

    [Fact]
    public void Reading_forgives_kinds_and_missing_members()
    {
        Derived read = Json.Read<Derived>("""{"First":"12","Text":3.50,"Unknown":[{}],"Day":4}""")!;
        Assert.Equal((12, "3.50", DayOfWeek.Thursday, 1), (read.First, read.Text, read.Day, read.List.Count));
        Assert.Null(Json.Read<Derived>(""));
        Assert.Throws<JsonException>(() => Json.Read<Derived>("""{"First":"""));
        Assert.Throws<JsonException>(() => Json.Read<Derived>("""{"First":"a"}"""));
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
        public object? Missing;
        public List<int> List = [1];
        public SceneObject? Scene;
        public Dictionary<string, double> Map = new() { ["k"] = 0.5 };
        public int Property { get; set; } = 7;
        public int ReadOnly => 8;
    }
}
