namespace GAS.Runtime;

/// <summary>A custom calculation attached to an effect. The ability system only stores it; game code interprets it.</summary>
[Stored]
public class ExecutionCalculation;
