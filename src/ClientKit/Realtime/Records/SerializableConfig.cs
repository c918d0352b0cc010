namespace Package.Runtime.Model;

/// <summary>Holds the records of the JSON protocol.</summary>
public class SerializableConfig
{
    /// <summary>The "cmd" field of a text frame, parsed on its own to route the frame.</summary>
    [Serializable]
    public class CommandMessage
    {
        public string? cmd;
    }
}
