using System.Text;
using Engine.Application;

namespace BrennAsset;

/// <summary>The state of all packages, for a view on another machine.</summary>
public class DebugReport
{
    public int FrameCount;
    public List<DebugPackageData> PackageDatas = new(10);

    public static byte[] Serialize(DebugReport debugReport) => Encoding.UTF8.GetBytes(Json.Write(debugReport));

    public static DebugReport? Deserialize(byte[] data) => Json.Read<DebugReport>(Encoding.UTF8.GetString(data));
}
