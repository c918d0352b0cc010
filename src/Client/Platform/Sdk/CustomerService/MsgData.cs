using KXSDK.Common;

namespace KXSDK;

/// <summary>How many messages of the customer service wait.</summary>
public class MsgData : KVObject
{
    public ServiceChannel ServiceChannel { get; set; }
    public int MsgCount { get; set; }
}
