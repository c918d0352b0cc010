using Engine.Scene;

/// <summary>Stands on old templates; the tool itself is gone.</summary>
public class DevTool : StageBehaviour;
