namespace KXSDK;

/// <summary>The customer support provider.</summary>
public enum ServiceChannel
{
    AIHelp = 240,
    ZhiChi = 241,
}
