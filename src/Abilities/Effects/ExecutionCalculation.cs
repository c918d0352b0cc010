namespace GAS.Runtime;

/// <summary>A calculation of the game that effects carry along.</summary>
[Stored]
public class ExecutionCalculation;
