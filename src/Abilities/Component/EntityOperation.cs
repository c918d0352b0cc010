namespace GAS.Runtime;

/// <summary>
/// A call in progress that changes an entity and runs game code. After each such call it checks <see cref="IsOver"/> and then leaves the entity alone.
/// Always dispose it.
/// </summary>
internal readonly ref struct EntityOperation : IDisposable
{
    private readonly AbilitySystemComponent? entity;
    private readonly int life;

    public EntityOperation(AbilitySystemComponent? entity)
    {
        if (entity is null)
            return;
        this.entity = entity;
        life = entity.LifeNumber;
        entity.EnterOperation();
    }

    /// <summary>True if the entity has been switched off since the operation began, even if it is on again.</summary>
    public bool IsOver => entity is not null && entity.LifeNumber != life;

    public void Dispose() => entity?.LeaveOperation();
}
