using Engine.Application;
using Engine.Assets;
using Engine.Scene;

/// <summary>The launcher's localized texts, used until the game and its own localization are loaded.</summary>
public class SystemLangMrg : StageBehaviour
{
    public const string LanguageKey = "LanguageSetting";

    private const string NothingSaved = "empty";
    private const string English = "en";

    private static SystemLangMrg? inst;

    /// <summary>The texts: a JSON object of languages, each an object of keys and texts.</summary>
    public TextAsset? m_LangAsset;

    private Dictionary<string, Dictionary<string, string>> mSystemLang = [];
    private Dictionary<string, string>? lang;

    static SystemLangMrg() => App.Ended += static () => inst = null;

    /// <summary>The saved language code, or else the default for the device's language.</summary>
    public static string GetSaveLang()
    {
        string saved = Preferences.GetText(LanguageKey, NothingSaved);
        return saved == NothingSaved ? GetDefaultLanguageByRegion() : saved;
    }

    public static string GetDefaultLanguageByRegion() => GetCountryCode() switch
    {
        "DE" => "de",
        "FR" => "fr",
        _ => English,
    };

    /// <summary>Maps the device's language to a country code.</summary>
    public static string GetCountryCode() => Device.Language switch
    {
        "German" => "DE",
        "Vietnamese" => "VN",
        "Russian" => "RU",
        "Thai" => "TH",
        "Polish" => "PL",
        "Italian" => "IT",
        "French" => "FR",
        "Chinese" or "ChineseSimplified" => "CN",
        "ChineseTraditional" => "TW",
        "Japanese" => "JP",
        "Portuguese" => "PT",
        "Korean" => "KR",
        "Dutch" => "NL",
        "Spanish" => "ES",
        "Turkish" => "TR",
        "Indonesian" => "ID",
        "Arabic" => "AE",
        _ => "US",
    };

    /// <summary>Selects the saved language. The first start uses English, and saves the given language for the next one.</summary>
    public static void SetDefaultLang(string defaultLang)
    {
        if (inst == null)
            return;
        string saved = Preferences.GetText(LanguageKey, NothingSaved);
        bool isSaved = saved != NothingSaved && saved.Length > 0;
        if (isSaved && inst.TrySelect(saved))
            return;
        if (inst.lang == null)
            inst.TrySelect(English);
        if (!isSaved)
            Preferences.SetText(LanguageKey, string.IsNullOrEmpty(defaultLang) ? English : defaultLang);
    }

    /// <summary>Selects a language for a dialog that appears before the start-up has selected one.</summary>
    internal static void EnsureLang()
    {
        if (inst is { lang: null })
            SetDefaultLang(GetSaveLang());
    }

    public static string GetSystemLang(SystemLangType type) => GetSystemLang(type.ToString());

    /// <summary>The text of a key, or the key itself.</summary>
    public static string GetSystemLang(string key) => inst == null ? key : inst.GetValue(key);

    /// <summary>The localized text of an error code.</summary>
    public static string GetSystemLang(int errorCode) =>
        GetSystemLang("system_errorcode" + (errorCode > 0 ? $"_S_{errorCode}" : $"{errorCode}".Replace('-', '_')));

    public string GetValue(string key) => lang?.GetValueOrDefault(key) ?? key;

    public void InitSystemLang()
    {
        if (m_LangAsset == null)
            return;
        try
        {
            mSystemLang = Json.Read<Dictionary<string, Dictionary<string, string>>>(m_LangAsset.Text, JsonStyle.Members) ?? [];
        }
        catch (Exception e)
        {
            Log.Warning($"The launcher's texts can't be read, their keys are shown instead: {e.Message}");
        }
    }

    protected override void OnCreated()
    {
        inst = this;
        InitSystemLang();
    }

    protected override void OnDestroyed() => inst = null;

    private bool TrySelect(string language)
    {
        if (!mSystemLang.TryGetValue(language, out Dictionary<string, string>? texts))
            return false;
        lang = texts;
        return true;
    }
}
