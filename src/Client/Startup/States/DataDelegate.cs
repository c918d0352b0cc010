/// <summary>A callback with one argument.</summary>
public delegate void DataDelegate<in T>(T data);
