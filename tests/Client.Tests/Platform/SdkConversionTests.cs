/*
 * Checks the JSON and storage helpers of the SDK by converting small private types and comparing
 * the exact text or values. Member and Team go through ToJSON and ModelObject, while Marked and
 * WithMap go through KXJsonManager, which treats them differently. Tests that read the log, the
 * clock or stored preferences create their own host first.
 */
using Engine.Hosting;
using KXSDK;
using KXSDK.Common;

namespace Client.Tests.Platform;

public sealed class SdkConversionTests
{
    [Fact]
    public void A_record_round_trips_through_json()
    {
        using var host = new HeadlessHost();
        var record = new Team
        {
            Captain = new Member { Name = "a", Channel = ServiceChannel.ZhiChi },
            Members = [new Member { Name = "b" }, new Member()],
            Numbers = [1, 2],
            Size = 0,
        };
        string json = record.ToJSON();
        // Null properties are left out but zeros are kept, as in the second member, which has only
        // its channel. Enums are written as numbers.
        Assert.Equal("""
            {"captain":{"name":"a","channel":241},"members":[{"name":"b","channel":0},{"channel":0}],
            "numbers":[1,2],"size":0,"fixed":"f","code":0,"isSuccess":true}
            """.ReplaceLineEndings(""), json);
        var copy = (Team)KXJson.ReadObject(json).ModelObject(typeof(Team))!;
        Assert.Equal(json, copy.ToJSON());
        // The JSON contains "fixed", which has no setter to take it; reading it back must pass
        // over it without a log entry.
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Unknown_keys_and_unconvertible_values_are_skipped()
    {
        using var host = new HeadlessHost();
        var record = (Team)KXJson.ReadObject("""
            {"size":"abc","Code":2.6,"message":null,"captain":{"channel":99999999999,"name":5},"members":{"a":1},
            "numbers":["7",null,8.5],"maybe":"","unknown":1,"":2}
            """).ModelObject(typeof(Team))!;
        // "abc" leaves Size at 0, the key "Code" matches despite its capital, 2.6 is rounded to 3,
        // and the number 5 becomes text.
        Assert.Equal((0, 3, null, "5"), (record.Size, record.Code, record.Message, record.Captain!.Name));
        // In a list, null turns into 0 and keeps its place; 8.5 gives 8 where 2.6 gave 3, as in
        // rounding halves to the even number.
        Assert.Equal([7, 0, 8], record.Numbers!);
        Assert.Null(record.Maybe);
        // All the bad values of this record together leave a single log entry.
        Assert.Single(host.Entries);
        Assert.Null(new Dictionary<string, object?>().ModelObject(typeof(string)));
        // The cast is needed to call the extension method on null; the result is a record, not
        // null.
        Assert.NotNull(((Dictionary<string, object?>?)null).ModelObject(typeof(Team)));
    }

    /// <summary>
    /// Only keys change: "Id" becomes "id" at each depth, while "A" and "X_y" stay. The quoted "Id"
    /// inside a string value looks like a key but must be left alone.
    /// </summary>
    [Theory]
    [InlineData("""{"EntranceId":1,"A":2,"URLPath" : 3,"X_y":4,"b":"Upper"}""", """{"entranceId":1,"A":2,"uRLPath" : 3,"X_y":4,"b":"Upper"}""")]
    [InlineData("""{"Id":1,"text":"\"Id\": 5","More":{"Id":2}}""", """{"id":1,"text":"\"Id\": 5","more":{"id":2}}""")]
    public void LowerFirst_lower_cases_the_first_letter_of_keys(string json, string changed) => Assert.Equal(changed, KXJsonUtils.LowerFirst(json));

    [Fact]
    public void Each_type_is_written_by_the_mapper_that_suits_it()
    {
        // Marked loses its property, as only the field is written; WithMap, which has a dictionary
        // field, keeps both.
        Assert.Equal("""{"Field":1}""", KXJsonManager.ToJson(new Marked { Field = 1, Property = 2 }));
        Assert.Equal("""{"Map":{"a":1},"Property":2}""", KXJsonManager.ToJson(new WithMap { Map = new() { ["a"] = 1 }, Property = 2 }));
        Assert.Equal(2, KXJsonManager.FromJson<WithMap>("""{"Property":2}""")!.Property);
    }

    [Fact]
    public void KXJsonHelper_pretty_prints_and_parses_untyped_json()
    {
        Assert.Equal("{\n    \"a\": [\n        1\n    ]\n}",
            KXJsonHelper.ToPrettyJson(new Dictionary<string, int[]> { ["a"] = [1] }).ReplaceLineEndings("\n"));
        var values = Assert.IsType<Dictionary<string, object?>>(KXJsonHelper.ParseJson("""{"a":[1,5000000000,1.5,true,null,"t"]}"""));
        // Whole numbers become int when they fit and long when they do not, as 5000000000 does.
        Assert.Equal([1, 5000000000L, 1.5, true, null, "t"], Assert.IsType<List<object?>>(values["a"]));
        Assert.Null(KXJsonHelper.ParseJson(""));
    }

    [Fact]
    public void FieldHasGetSetMethod_checks_the_first_property()
    {
        // The properties of string have no setter, hence false.
        Assert.Equal((true, false), (KXJsonManager.FieldHasGetSetMethod(typeof(Marked)), KXJsonManager.FieldHasGetSetMethod(typeof(string))));
    }

    [Fact]
    public void The_device_id_and_install_time_are_persisted()
    {
        // The fraction checks that 1500.9 milliseconds are cut to 1500, not rounded up.
        using var host = new HeadlessHost { UtcNow = DateTime.UnixEpoch.AddMilliseconds(1500.9) };
        string id = KXSavedPrefs.GetDeviceUUID();
        Assert.Equal(id, KXSavedPrefs.GetDeviceUUID());
        Assert.Matches("^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$", id);
        Assert.NotEqual(id, KXSavedPrefs.RefreshDeviceUUID());
        Assert.Equal(1500, KXSavedPrefs.GetAppInstallTs());
        host.Step(5);
        // The clock has moved on, but the time stored by the first call is returned.
        Assert.Equal(1500, KXSavedPrefs.GetAppInstallTs());
        Engine.Application.Preferences.SetText("KX_INSTALL_TS", "damaged");
        Assert.Equal(0, KXSavedPrefs.GetAppInstallTs());
    }

    private sealed class Member : KVObject
    {
        public string? Name { get; set; }
        public ServiceChannel Channel { get; set; }
    }

    /// <summary>
    /// The expected JSON lists these properties in this order, followed by those of KXResult, so
    /// moving one breaks the round trip test.
    /// </summary>
    private sealed class Team : KXResult
    {
        public Member? Captain { get; set; }
        public List<Member>? Members { get; set; }
        public List<int>? Numbers { get; set; }
        /// <summary>
        /// Receives an empty string in one test and must then stay null.
        /// </summary>
        public ServiceChannel? Maybe { get; set; }
        public int Size { get; set; }
        public string Fixed => "f";
    }

    [Serializable]
    private sealed class Marked
    {
        public int Field;
        public int Property { get; set; }
    }

    [Serializable]
    private sealed class WithMap
    {
        public Dictionary<string, int>? Map;
        public int Property { get; set; }
    }
}
