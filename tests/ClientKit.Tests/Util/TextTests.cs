/*
 * Tests the text helpers by input and expected output: the flat JSON reader JsonParserEZ, string
 * extensions for recognition, Base64 and formatting, and FileNames, which turns ids and URLs into
 * names for the file system. Most cases are edges, where a helper must return a fixed fallback
 * instead of throwing. Tests that read log entries create a HeadlessHost first.
 */
using Engine.Hosting;
using Package.Runtime.CommonUtils;
using Plugins.OrvkUtilSDK;

namespace ClientKit.Tests.Util;

public sealed class TextTests
{
    /// <summary>
    /// Strings lose their outer quotes but keep their escapes, and nested objects stay as text.
    /// Braces, commas and colons within strings don't end a value, and a quote after two
    /// backslashes does close the string. Of a repeated key the last value wins, so "a" gives true.
    /// </summary>
    [Theory]
    [InlineData("""{"code":1,"message":"ok","data":{"a":[1,{"b":"}"}]}}""", "code", "1", "message", "ok", "data", """{"a":[1,{"b":"}"}]}""")]
    [InlineData("""{ "a" : "x,:{y" , "b" : null,"a":true }""", "a", "true", "b", "null")]
    [InlineData("""{"a":"say \"hi\"","b":"end\\","c":{"d":"\\"},"e":2}""", "a", "say \\\"hi\\\"", "b", "end\\\\", "c", """{"d":"\\"}""", "e", "2")]
    [InlineData("""{"a":"\""}""", "a", "\\\"")]
    public void Flat_json_keeps_the_raw_text_of_each_value(string json, params string[] pairs)
    {
        var parsed = new JsonParserEZ(json);
        foreach (string[] pair in pairs.Chunk(2))
            Assert.Equal(pair[1], parsed[pair[0]]);
        Assert.Null(parsed["missing"]);
    }

    [Fact]
    public void Malformed_json_is_logged_and_never_throws()
    {
        using var host = new HeadlessHost();
        // An empty object is valid and logs nothing, unlike the five texts below, which each add
        // one entry.
        Assert.Null(new JsonParserEZ("{}")["a"]);
        Assert.Empty(host.Entries);
        foreach (string? text in (string?[])[null, "", "{", "[1]", "{\"a\":1"])
            Assert.Null(new JsonParserEZ(text)["a"]);
        Assert.Equal(5, host.Entries.Count(entry => entry.Text == "Invalid JSON string"));
        // These have outer braces but a broken inside. They only must not throw; their results
        // aren't fixed here.
        foreach (string text in (string[])["""{"a"}""", """{"a":}""", "{]]}", """{:,"}""", """{"a":1]2,"b":"}"""])
            _ = new JsonParserEZ(text)["a"];
    }

    [Fact]
    public void Printed_pairs_have_their_secrets_masked()
    {
        using var host = new HeadlessHost();
        // The secret is masked at the top level, comma included, and also inside the nested
        // object, which is printed as text.
        new JsonParserEZ("""{"serverApiSecret":"a,b","common":{"serverApiSecret":"c"},"limit":5}""").PrintAllPairs();
        Assert.Equal(
            ["Key: serverApiSecret", "Value: ***", "---", "Key: common", """Value: {"serverApiSecret":"***"}""", "---", "Key: limit", "Value: 5", "---"],
            host.Entries.Select(entry => entry.Text));
    }

    /// <summary>
    /// Digits of other scripts don't count as a number, nor does a sign, while leading zeros do no
    /// harm. A single trailing space is enough to disqualify emoji tags.
    /// </summary>
    [Theory]
    [InlineData("", false, false)]
    [InlineData("007", true, false)]
    [InlineData("-1", false, false)]
    [InlineData("١٢", false, false)]
    [InlineData("[smile][a_1]", false, true)]
    [InlineData("[smile] ", false, false)]
    public void Pure_numbers_and_pure_emoji_tags_are_recognized(string text, bool isNumber, bool isEmoji) =>
        Assert.Equal((isNumber, isEmoji), (text.IsPureNumber(), text.IsPureEmoji()));

    [Theory]
    [InlineData("https://a.b/c", true)]
    [InlineData("https://localhost", false)]
    [InlineData("ftp://a.b", false)]
    [InlineData(null, false)]
    public void IsUrl_accepts_only_http_urls_with_a_dotted_host(string? text, bool isUrl) => Assert.Equal(isUrl, text.IsUrl());

    [Fact]
    public void Base64_round_trips_and_invalid_input_gives_an_empty_string()
    {
        Assert.Equal("中a", "中a".ToBase64().FromBase64());
        Assert.Equal("", "%%%".FromBase64());
    }

    [Fact]
    public void Json_is_indented_unless_it_is_invalid_or_contains_null()
    {
        Assert.Equal("[\n\n]", "[]".FormatJsonString());
        // Numbers keep their digits, as 1.50 does, and escapes and Chinese letters come out as
        // they went in.
        Assert.Equal("{\n    \"a\": [\n        1.50,\n        \"\\\"中\\n\"\n    ]\n}", """{"a":[1.50,"\"中\n"]}""".FormatJsonString());
        // Text with a null comes back unchanged, just like text that isn't JSON.
        Assert.Equal("{\"a\":null}", "{\"a\":null}".FormatJsonString());
        Assert.Equal("no json", "no json".FormatJsonString());
    }

    /// <summary>
    /// A slash is escaped, so "..%2Fx" names a plain entry. The bare ".." has nothing else to
    /// escape and would mean the parent folder, so its second dot is encoded.
    /// </summary>
    [Theory]
    [InlineData("quon.test-1", "quon.test-1")]
    [InlineData("../x", "..%2Fx")]
    [InlineData("..", ".%2E")]
    [InlineData("a:b;c\\", "a%3Ab;c%5C")]
    public void An_id_stays_one_segment_of_a_path(string id, string segment) => Assert.Equal(segment, FileNames.Segment(id));

    /// <summary>
    /// The query is left out and the name is decoded before it is checked: %20 becomes a space,
    /// while %2F and %5C become separators and give null. A URL without a last segment and a
    /// relative address give null too.
    /// </summary>
    [Theory]
    [InlineData("https://h/a/texts%20v2.zip?x=/y.zip", "texts v2.zip")]
    [InlineData("https://h/a/..%2F..%2Fx", null)]
    [InlineData("https://h/a/..%5Cx", null)]
    [InlineData("https://h/a/", null)]
    [InlineData("texts.zip", null)]
    public void A_file_name_from_a_url_never_leaves_its_folder(string address, string? name) => Assert.Equal(name, FileNames.FromUrl(address));
}
