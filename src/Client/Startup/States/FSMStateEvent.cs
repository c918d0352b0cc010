/// <summary>A state machine event: its type and the ID of its state.</summary>
public class FSMStateEvent(string type, int stateId)
{
    public const string BeforeEnter = "SSE_BeforeEnter";
    public const string Enter = "SSE_Enter";
    public const string Exit = "SSE_Exit";
    public const string AfterExit = "SSE_After_Exit";

    public int GetStateId() => stateId;

    public string GetStateType() => type;
}
