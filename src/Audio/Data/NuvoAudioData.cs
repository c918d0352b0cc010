namespace Tovin.NuvoAudio.Data;

/// <summary>The library index of the authoring tools. The client does not read it.</summary>
public class NuvoAudioData : DataObject
{
    public const string CodeBaseVersion = "2.2.1";

    [Stored] internal string _version = "";
    [Stored] internal List<AudioAsset> _assets = [];

    public IReadOnlyList<AudioAsset> Assets => _assets;

    public Version Version => string.IsNullOrEmpty(_version) ? new Version(1, 15) : Version.Parse(_version);
}
