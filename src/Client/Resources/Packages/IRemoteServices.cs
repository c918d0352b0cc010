namespace BrennAsset;

/// <summary>Builds the URLs of a package's files on the content servers.</summary>
public interface IRemoteServices
{
    string GetRemoteMainURL(string fileName);

    string[] GetRemoteMainURLs(string fileName);

    string GetRemoteFallbackURL(string fileName);

    void UpdateRemoveUrl(string defaultHostServer, string fallbackHostServer);
}
