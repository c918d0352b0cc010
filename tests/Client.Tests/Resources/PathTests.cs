using BrennAsset;
using Engine.Hosting;
using QUON.Resource;

namespace Client.Tests.Resources;

public sealed class PathTests
{
    [Theory]
    [InlineData("UI/Main.png", ResourceType.Texture, "Texture_ui/main")]
    [InlineData("Texture_icon", ResourceType.Texture, "Texture_icon")]
    [InlineData("Assets/X.png", ResourceType.Texture, "assets/x.png")]
    [InlineData(".cfg", ResourceType.BinaryData, "BinaryData_.cfg")]
    [InlineData("", ResourceType.Texture, null)]
    public void An_address_is_built_from_the_resource_type_and_the_name(string location, ResourceType kind, string? key) =>
        Assert.Equal(key, PathHelper.GetAddressKey(location, kind));

    [Fact]
    public void Sandbox_and_configuration_paths_are_in_the_persistent_folder()
    {
        using var host = new HeadlessHost();
        string root = Engine.Application.Folders.Persistent;
        Assert.Equal($"{root}/Sandbox/a", PathHelper.MakePersistentLoadPath("a"));
        Assert.Equal($"{root}/DataAndroid/data_dat/config.zip", ResourcePath.GetConfigZipPath);
    }

    [Fact]
    public void Hashes_match_known_values_and_are_empty_for_a_missing_file()
    {
        using var host = new HeadlessHost();
        string file = Path.Combine(Engine.Application.Folders.Temporary, "digits");
        File.WriteAllText(file, "123456789");
        Assert.Equal("2639f4cb", HashUtility.FileCRC32(file));
        Assert.Equal("25f9e794323b453885f5181f1b624d0b", HashUtility.FileMD5(file));
        Assert.Equal("f7c3bc1d808e04732adf679965ccc34ca7ae3441", HashUtility.StringSHA1("123456789"));
        Assert.Empty(host.Entries);
        Assert.Equal("", HashUtility.FileMD5(file + "x"));
        Assert.Single(host.Entries);
    }
}
