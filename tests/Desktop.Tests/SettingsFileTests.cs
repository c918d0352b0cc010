using System.Text;

namespace Desktop.Tests;

public sealed class SettingsFileTests
{
    [Fact]
    public void A_file_that_an_editor_saved_with_a_byte_order_mark_is_read()
    {
        string folder = Directory.CreateTempSubdirectory("quon-settings-").FullName;
        try
        {
            File.WriteAllText(Path.Combine(folder, SettingsFile.Name), """{ "Window.Title": "Ötzi" }""", Encoding.UTF8);
            Assert.Equal("Ötzi", SettingsFile.Read(folder, new Dictionary<string, string>(), Assert.Fail)["Window.Title"]);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
