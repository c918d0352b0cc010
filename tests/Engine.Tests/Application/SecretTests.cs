using System.Text.Encodings.Web;
using System.Text.Json;
using Engine.Application;

namespace Engine.Tests.Application;

public sealed class SecretTests
{
    [Theory]
    [InlineData("""{"serverApiSecret":"s3cret","b":1}""", """{"serverApiSecret":"***","b":1}""")]
    [InlineData("""{"serverApiSecret" : "s3\"cr,et\\","b":"x"}""", """{"serverApiSecret" : "***","b":"x"}""")]
    [InlineData("""{"args":"{\"token\":\"s3\\\"cret\\\\\",\"b\":\"x\"}"}""", """{"args":"{\"token\":\"***\",\"b\":\"x\"}"}""")]
    [InlineData("""{"pwd":12345,"pushToken":""}""", """{"pwd":***,"pushToken":""}""")]
    [InlineData("""{"accessToken":{"a":"x","b":[1,{}]},"b":[{"password":null}]}""", """{"accessToken":***,"b":[{"password":***}]}""")]
    [InlineData("""{"a":"{\"accessToken\":{\"a\":\"x\"},\"b\":2}"}""", """{"a":"{\"accessToken\":***,\"b\":2}"}""")]
    [InlineData("""{"token":"cut off""", """{"token":"***""")]
    [InlineData("""{"link":"app://x?id=1&accessToken=a.b&c=2#token=d"} https://h/?pwd=e f""",
        """{"link":"app://x?id=1&accessToken=***&c=2#token=***"} https://h/?pwd=*** f""")]
    [InlineData("access_token=s3cret&user.password=s3cret&monkey=1&key=5", "access_token=***&user.password=***&monkey=1&key=5")]
    [InlineData("""{"tokenTimeout":5,"message":"the token","code":"a token"}""", """{"tokenTimeout":5,"message":"the token","code":"a token"}""")]
    [InlineData("""{\u0022token\u0022:\u0022s3cret\u0022,"b":1}""", """{\u0022token\u0022:\u0022***\u0022,"b":1}""")]
    [InlineData("""{"a":"{\u0022pwd\u0022:\u0022s3\\\u0022cret\\\\\u0022,\u0022b\u0022:1}"}""", """{"a":"{\u0022pwd\u0022:\u0022***\u0022,\u0022b\u0022:1}"}""")]
    [InlineData("""{"a":"{\"b\":\"{\\u0022token\\u0022:\\u0022s3cret\\u0022}\"}"}""", """{"a":"{\"b\":\"{\\u0022token\\u0022:\\u0022***\\u0022}\"}"}""")]
    [InlineData("""{"a":"{\n  \"token\" :\n  \"s3cret\"\n}"}""", """{"a":"{\n  \"token\" :\n  \"***\"\n}"}""")]
    [InlineData("""{"url":"http://x,"serverApiSecret":"s3cret"}""", """{"url":"http://x,"serverApiSecret":"***"}""")]
    [InlineData("""{"url":"https:\/\/h\/?a=1\u0026token\u003ds3cret\u0026b=2"}""", """{"url":"https:\/\/h\/?a=1\u0026token\u003d***\u0026b=2"}""")]
    [InlineData("https://h/?to=https%3A%2F%2Fi%3Ftoken%3Ds3cret&pwd=s3%26cret&c=2", "https://h/?to=https%3A%2F%2Fi%3Ftoken%3D***&pwd=***&c=2")]
    [InlineData("https://h/?q=%7B%22token%22%3A%22s3cret%22%2C%22b%22%3A1%7D", "https://h/?q=%7B%22token%22%3A%22***%22%2C%22b%22%3A1%7D")]
    [InlineData("""{"password":"100%22s3cret","b":1}""", """{"password":"***","b":1}""")]
    [InlineData("wss://user:s3cret@h:80/a@b https://h:80/a@b", "wss://user:***@h:80/a@b https://h:80/a@b")]
    [InlineData("100% sure, 5 \\ 7, \\u00", "100% sure, 5 \\ 7, \\u00")]
    public void Secrets_are_masked_however_they_are_written(string text, string masked) => Assert.Equal(masked, Secrets.Mask(text));

    /// <summary>Nests a secret in JSON strings, escaped by different writers in turn.</summary>
    [Fact]
    public void Secrets_are_masked_at_every_depth_of_nested_json()
    {
        JavaScriptEncoder[] encoders = [JavaScriptEncoder.Default, JavaScriptEncoder.UnsafeRelaxedJsonEscaping];
        for (int writers = 0; writers < 1 << 6; writers++)
        {
            string text = """{"a":"b\\","serverApiSecret":"open \"sesame\\","c":"kept"}""";
            for (int depth = 0; depth < 6; depth++)
            {
                string masked = Secrets.Mask(text);
                Assert.DoesNotContain("sesame", masked);
                Assert.Contains("kept", masked);
                JsonDocument.Parse(masked).Dispose();
                text = JsonSerializer.Serialize(new { d = text }, new JsonSerializerOptions { Encoder = encoders[writers >> depth & 1] });
            }
        }
    }
}
