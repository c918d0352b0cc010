using Engine.Scene;

namespace QUON.Common;

/// <summary>One model in the scene.</summary>
public class ActorInstance : StageBehaviour;
