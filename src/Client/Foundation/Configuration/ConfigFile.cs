using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The file behind a store. All managers of a store share it, as they share the store.</summary>
internal sealed class ConfigFile<TItem>
{
    private readonly GroupDatabase<TItem> database;
    private readonly string groupName;
    private FileStream? opened;

    public ConfigFile(GroupDatabase<TItem> database, string groupName)
    {
        this.database = database;
        this.groupName = groupName;
        App.Ended += Unload;
    }

    public void Load(string path) => Load(() => opened = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete));

    public void Load(Stream stream) => Load(() => stream);

    /// <summary>Removes the group that such a file holds, and closes its stream.</summary>
    public void Release() => database.RemoveFromDatabase(groupName)?.Dispose();

    private void Load(Func<Stream> open)
    {
        try
        {
            Unload();
            database.AddToDatabaseFromStream(open());
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    /// <summary>Empties the store. A file that was opened here is closed, a caller's stream is not.</summary>
    private void Unload()
    {
        database.Reset();
        opened?.Dispose();
        opened = null;
    }
}
