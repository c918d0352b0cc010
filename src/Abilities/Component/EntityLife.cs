namespace GAS.Runtime;

/// <summary>
/// One life of a pooled entity: it ends when the entity is switched off. Code that keeps an entity across a call of game code keeps this instead, so that
/// nothing reaches the entity's next user.
/// </summary>
internal readonly struct EntityLife(AbilitySystemComponent entity, int number)
{
    public EntityLife(AbilitySystemComponent entity) : this(entity, entity.LifeNumber) { }

    public AbilitySystemComponent Entity { get; } = entity;

    /// <summary>True once the entity has been switched off or destroyed, even if it is on again.</summary>
    public bool IsOver => Entity == null || Entity.IsDisabled || Entity.LifeNumber != number;
}
