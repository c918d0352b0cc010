namespace GAS.Runtime;

[Stored]
public class TaskMarkEvent : MarkEventBase
{
    public List<InstantTaskData> InstantTasks = [];
}
