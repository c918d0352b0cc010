using Engine.Scene;

/// <summary>An empty component that keeps old templates loadable; the tool itself is gone.</summary>
public class DevTool : StageBehaviour;
