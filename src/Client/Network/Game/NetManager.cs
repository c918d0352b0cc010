namespace QUONNetwork;

/// <summary>The game's way to its server.</summary>
public class NetManager : StageBehaviourSingle<NetManager>;
