using Engine.Scene;

/// <summary>Shows an icon in the texture image beside it.</summary>
public class UIIcon : StageBehaviour;
