using System.Text;
using Engine.Application;

namespace BrennAsset;

/// <summary>A command from the remote debugger.</summary>
public class RemoteCommand
{
    /// <summary>An <see cref="ERemoteCommand"/>.</summary>
    public int CommandType;
    public string CommandParam = "";

    public static byte[] Serialize(RemoteCommand command) => Encoding.UTF8.GetBytes(Json.Write(command));

    public static RemoteCommand? Deserialize(byte[] data) => Json.Read<RemoteCommand>(Encoding.UTF8.GetString(data));
}

public enum ERemoteCommand
{
    SampleOnce = 0,
}
