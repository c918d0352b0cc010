/// <summary>A marker type by which tools find the loader's assembly.</summary>
public class RefTypes;
