namespace Engine.Web;

/// <summary>Values and files to be sent together, in order.</summary>
public sealed class WebForm
{
    /// <summary>Adds a value.</summary>
    public void Add(string name, string value) { }

    /// <summary>Adds a file.</summary>
    public void Add(string name, byte[] content, string fileName, string contentType) { }
}
