namespace Package.Runtime.Model;

/// <summary>Holds the records of the JSON protocol.</summary>
public class SerializableConfig
{
    /// <summary>Tells which command a text frame carries.</summary>
    [Serializable]
    public class CommandMessage
    {
        public string? cmd;
    }
}
