namespace QUONNetwork;

/// <summary>Handles the messages of one id. The stream is positioned at the body and is reused after the call.</summary>
public delegate void MsgStreamCallbackDelegate(int msgId, int client_sequeue_id, ushort serverId, BitMemStream stream);

/// <summary>Handles every message. The stream is reused after the call.</summary>
public delegate void MsgCommonCallbackDelegate(int msgId, int client_sequeue_id, int serverSequeue_id, ushort serverId, BitMemStream stream);

/// <summary>Handles the ids passed to <see cref="QUONNet.Register(List{int}?)"/> and <see cref="QUONNet.RegisterBoth"/>.</summary>
public delegate void LuaCallbackDelegate(MemoryStream data, int msgId, int sequeue_id, int serverSequeue_id, ushort serverId, BitMemStream bitStream);

/// <summary>Handles the deserialized messages of one id.</summary>
public delegate void MsgPBCallbackDelegate<T>(int msgId, int client_sequeue_id, ushort serverId, T data);
