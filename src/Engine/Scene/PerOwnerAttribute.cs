namespace Engine.Scene;

/// <summary>
/// Marks private state of a component that belongs to a pooled clone's present owner. <see cref="SceneObject.Recycle"/> sets it back to what
/// a new clone has once its OnCreated and OnStarted hooks have run.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PerOwnerAttribute : Attribute;
