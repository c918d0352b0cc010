using Engine.Application;
using Engine.Scene;

namespace Plugins.OrvkUtilSDK;

/// <summary>Round-trips a record through JSON, as a smoke test of the serializer on a device.</summary>
public sealed class sssssDemo : StageBehaviour
{
    protected override void OnStarted() => Json.Read<aaaa>(Json.Write(new aaaa { a = 1 }));
}

#pragma warning disable CS8981 // The name is part of the SDK.
[Serializable]
public sealed class aaaa
{
    public int a;
    public string? b;
}
