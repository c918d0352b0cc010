using Engine.Application;

/// <summary>Updates the current state of every machine in every frame.</summary>
public class FSMStateManager : Singleton<FSMStateManager>
{
    private readonly List<FSMStateMachine> stateMachineList = [];

    public FSMStateMachine CreateStateMachine()
    {
        var machine = new FSMStateMachine();
        stateMachineList.Add(machine);
        return machine;
    }

    public void RemoveStateMachine(FSMStateMachine? stateMachine)
    {
        if (stateMachine == null)
            return;
        stateMachine.Dispose();
        stateMachineList.Remove(stateMachine);
    }

    public override void OnUpdate(float deltaTime)
    {
        for (int i = stateMachineList.Count - 1; i >= 0; i--)
        {
            // A state may have removed machines.
            if (i < stateMachineList.Count)
                Callbacks.Run(static machine => machine.Update(), stateMachineList[i]);
        }
    }
}
