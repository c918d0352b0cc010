using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The file loaded into a config database. The database is a singleton, so all its managers share one of these.</summary>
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

    /// <summary>Removes the file's group from the database and closes its stream.</summary>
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

    /// <summary>Empties the database. Closes a file that was opened by path, but not a stream that the caller passed in.</summary>
    private void Unload()
    {
        database.Reset();
        opened?.Dispose();
        opened = null;
    }
}
