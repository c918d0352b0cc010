/// <summary>What all component singletons can be asked to do.</summary>
public interface iStageBehaviourSingleBase
{
    void Clear();
}
