using Engine.Application;

namespace Engine.Tests.Application;

public sealed class SecretTests
{
    [Theory]
    [InlineData("""{"serverApiSecret":"s3cret","b":1}""", """{"serverApiSecret":"***","b":1}""")]
    [InlineData("""{"serverApiSecret" : "s3\"cr,et\\","b":"x"}""", """{"serverApiSecret" : "***","b":"x"}""")]
    [InlineData("""{"args":"{\"token\":\"s3\\\"cret\\\\\",\"b\":\"x\"}"}""", """{"args":"{\"token\":\"***\",\"b\":\"x\"}"}""")]
    [InlineData("""{"pwd":12345,"pushToken":""}""", """{"pwd":***,"pushToken":""}""")]
    [InlineData("""{"accessToken":{"a":"},","b":[1,{}]},"b":[{"password":null}]}""", """{"accessToken":***,"b":[{"password":***}]}""")]
    [InlineData("""{"a":"{\"accessToken\":{\"a\":\"},\"},\"b\":2}"}""", """{"a":"{\"accessToken\":***,\"b\":2}"}""")]
    [InlineData("""{"token":"cut off""", """{"token":"***""")]
    [InlineData("""{"link":"app://x?id=1&accessToken=a.b&c=2#token=d"} https://h/?pwd=e f""",
        """{"link":"app://x?id=1&accessToken=***&c=2#token=***"} https://h/?pwd=*** f""")]
    [InlineData("""{"tokenTimeout":5,"message":"the token","code":"a token"}""", """{"tokenTimeout":5,"message":"the token","code":"a token"}""")]
    public void Secret_members_are_masked_at_every_depth(string text, string masked) => Assert.Equal(masked, Secrets.Mask(text));
}
