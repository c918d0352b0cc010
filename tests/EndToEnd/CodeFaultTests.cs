using System.Security.Cryptography;
using BrennAsset;

namespace EndToEnd;

/// <summary>The game's code runs as it was published, or not at all.</summary>
public sealed class CodeFaultTests
{
    private const string Loaded = "LoadAssembly ok,Outpost,";

    private static PackageBundle Code => Machine.Content.First.Main.Manifest.BundleList.Single(bundle => bundle.BundleName.Contains("outpost_dll"));

    [Fact]
    public void Code_that_was_changed_on_the_disk_is_fetched_again()
    {
        using var machine = new Machine();
        machine.Play().Dispose();
        string file = Directory.EnumerateFiles(machine.Data, Code.FileHash + "*", SearchOption.AllDirectories).Single();
        byte[] bytes = File.ReadAllBytes(file);
        bytes[^1] ^= 1;
        File.WriteAllBytes(file, bytes);
        machine.Downloads();

        machine.Play().Dispose();
        Assert.Contains(Code.FileHash, Assert.Single(machine.Downloads()));
        Assert.Equal(Code.FileHash, Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(file))));
    }

    [Fact]
    public void Code_that_is_published_broken_leaves_a_line_in_the_log()
    {
        using var machine = new Machine();
        byte[] broken = "this is no code"u8.ToArray();
        string hash = Convert.ToHexStringLower(MD5.HashData(broken));
        machine.Services.Files.Files[$"android/Main/{hash}.bytes"] = broken;
        machine.PublishChanged(manifest =>
        {
            int code = manifest.BundleList.FindIndex(bundle => bundle.FileHash == Code.FileHash);
            manifest.BundleList[code] = new PackageBundle { BundleName = Code.BundleName, FileHash = hash, FileSize = broken.Length, IsRawFile = true };
        });
        using (Client client = machine.StartToStay())
        {
            client.WaitFor("BadImageFormatException");
            Assert.DoesNotContain(Loaded, client.Log);
        }

        machine.Services.Versions.Publish(0, notify: false);
        machine.Play().Dispose();
    }
}
