namespace KXSDK;

/// <summary>Who serves the customers.</summary>
public enum ServiceChannel
{
    AIHelp = 240,
    ZhiChi = 241,
}
