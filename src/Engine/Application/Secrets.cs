using System.Text.RegularExpressions;

namespace Engine.Application;

/// <summary>Keeps secrets out of logs and files.</summary>
public static partial class Secrets
{
    private const string Stars = "***";
    private const string Names = "(?:token|password|pwd|secret|authorization|cookie)";
    private const string Colon = @"(?:\s|\\+[nrt])*(?::|%3A)(?:\s|\\+[nrt])*";
    private const RegexOptions Options = RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.Singleline;

    /// <summary>
    /// Masks the values of JSON members, URL parameters and form fields whose name ends in token, password, pwd, secret, authorization or cookie,
    /// also in JSON inside a JSON string, and the password before a URL's host. Null returns an empty string.
    /// </summary>
    public static string Mask(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        if (SecretName().IsMatch(text))
            text = Parameter().Replace(OtherMember().Replace(TextMember().Replace(text, "$1" + Stars), "$1" + Stars), "$1" + Stars);
        return text.Contains('@') ? UserPassword().Replace(text, "$1" + Stars) : text;
    }

    /// <summary>Masks a named value: completely if the name denotes a secret, otherwise only the secrets inside it.</summary>
    public static string Mask(string name, string? value) => EndsInSecretName().IsMatch(name) ? Stars : Mask(value);

    [GeneratedRegex(Names, Options)]
    private static partial Regex SecretName();

    [GeneratedRegex(Names + "$", Options)]
    private static partial Regex EndsInSecretName();

    // JSON inside a JSON string spells its quotes \" or \u0022, deeper down with more backslashes, but those around a value always like those around its name.
    // A value can end in escaped backslashes.
    [GeneratedRegex($"""({Names}(\\*)("|u0022|%22){Colon}\2\3)(?!\2\3).+?(?:(?<!\\)(?:\2\2\\\\)*(?=\2\3)|\z)""", Options)]
    private static partial Regex TextMember();

    [GeneratedRegex($$"""({{Names}}\\*(?:"|u0022){{Colon}})(?:[{[](?>(?:[^][{}]|(?<open>[{[])|(?<-open>[]}]))*)(?:[]}]|\z)|[^][{}\s,"\\]+)""", Options)]
    private static partial Regex OtherMember();

    [GeneratedRegex($"""({Names}(?:=|\\+u003d|%3D))[^&#\s"\\]+""", Options)]
    private static partial Regex Parameter();

    [GeneratedRegex("""(:(?:\\*/){2}[^/?#\s:@"\\]*:)[^/?#\s"\\]+(?=@)""", Options)]
    private static partial Regex UserPassword();
}
