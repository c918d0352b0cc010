namespace QUONNetwork;

/// <summary>Gets the messages of one id; the stream stands at the start of the body.</summary>
public delegate void MsgStreamCallbackDelegate(int msgId, int client_sequeue_id, ushort serverId, BitMemStream stream);

/// <summary>Gets every message.</summary>
public delegate void MsgCommonCallbackDelegate(int msgId, int client_sequeue_id, int serverSequeue_id, ushort serverId, BitMemStream stream);

/// <summary>Gets the messages of the ids that the game has listed.</summary>
public delegate void LuaCallbackDelegate(MemoryStream data, int msgId, int sequeue_id, int serverSequeue_id, ushort serverId, BitMemStream bitStream);

/// <summary>Gets the messages of one id, decoded.</summary>
public delegate void MsgPBCallbackDelegate<T>(int msgId, int client_sequeue_id, ushort serverId, T data);
