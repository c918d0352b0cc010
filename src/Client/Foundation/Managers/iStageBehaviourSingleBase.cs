/// <summary>The non-generic interface of <see cref="StageBehaviourSingle{T}"/>.</summary>
public interface iStageBehaviourSingleBase
{
    void Clear();
}
