namespace Plugins.ORVKStageMailSDK;

public sealed class ORVKLanguageUtils
{
    private ORVKLanguage? chosen;

    /// <summary>Maps a language code to its member, English if unknown. The first call fixes the answer for the life of this object.</summary>
    public ORVKLanguage GetMailLanguage(string? language)
    {
        string? code = language switch
        {
            "zh-CN" => "zh_CN",
            "zh-Hant" => "zh_TW",
            _ => language,
        };
        return chosen ??= Enum.GetValues<ORVKLanguage>().FirstOrDefault(member => StringEnum.GetValue(member) == code, ORVKLanguage.EN);
    }
}
