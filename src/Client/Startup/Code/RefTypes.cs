/// <summary>A known type of the loader's assembly, for tools that look for that.</summary>
public class RefTypes;
