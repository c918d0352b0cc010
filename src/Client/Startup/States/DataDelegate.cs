/// <summary>Takes one value.</summary>
public delegate void DataDelegate<in T>(T data);
