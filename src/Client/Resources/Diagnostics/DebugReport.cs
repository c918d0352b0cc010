using System.Text;
using Engine.Application;

namespace BrennAsset;

/// <summary>A snapshot of what all packages have loaded, for a remote debugger.</summary>
public class DebugReport
{
    public int FrameCount;
    public List<DebugPackageData> PackageDatas = new(10);

    public static byte[] Serialize(DebugReport debugReport) => Encoding.UTF8.GetBytes(Json.Write(debugReport));

    public static DebugReport? Deserialize(byte[] data) => Json.Read<DebugReport>(Encoding.UTF8.GetString(data));
}
