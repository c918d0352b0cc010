using KXSDK.Common;

namespace KXSDK;

/// <summary>The number of unread customer support messages.</summary>
public class MsgData : KVObject
{
    public ServiceChannel ServiceChannel { get; set; }
    public int MsgCount { get; set; }
}
