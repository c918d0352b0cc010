using System.Security.Cryptography;

namespace EndToEnd;

/// <summary>The game's code runs as it was published, or not at all.</summary>
public sealed class CodeFaultTests
{
    private const string Loaded = "LoadAssembly ok,Outpost,";

    [Fact]
    public void Code_that_was_changed_on_the_disk_is_fetched_again()
    {
        using var machine = new Machine();
        machine.Play().Dispose();
        string file = Directory.EnumerateFiles(machine.Data, Machine.Code.FileHash + "*", SearchOption.AllDirectories).Single();
        byte[] bytes = File.ReadAllBytes(file);
        bytes[^1] ^= 1;
        File.WriteAllBytes(file, bytes);
        machine.Downloads();

        machine.Play().Dispose();
        Assert.Contains(Machine.Code.FileHash, Assert.Single(machine.Downloads()));
        Assert.Equal(Machine.Code.FileHash, Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(file))));
    }

    [Fact]
    public void Code_that_is_published_broken_leaves_a_line_in_the_log()
    {
        using var machine = new Machine();
        machine.PublishCode("this is no code"u8.ToArray());
        using (Client client = machine.StartToStay())
        {
            client.WaitFor("BadImageFormatException");
            Assert.DoesNotContain(Loaded, client.Log);
        }

        machine.Services.Versions.Publish(0, notify: false);
        machine.Play().Dispose();
    }
}
