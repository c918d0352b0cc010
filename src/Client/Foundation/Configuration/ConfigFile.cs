using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The file behind a store. All managers of a store share it, as they share the store.</summary>
internal sealed class ConfigFile<TItem>(GroupDatabase<TItem> database, string groupName)
{
    private FileStream? opened;

    public void Load(string path) => Load(() => opened = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete));

    public void Load(Stream stream) => Load(() => stream);

    public void Release() => database.RemoveFromDatabase(groupName)?.Dispose();

    /// <summary>Replaces the store's content. A file that was opened here is closed, a caller's stream is not.</summary>
    private void Load(Func<Stream> open)
    {
        try
        {
            database.Reset();
            opened?.Dispose();
            opened = null;
            database.AddToDatabaseFromStream(open());
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
