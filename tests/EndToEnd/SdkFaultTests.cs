namespace EndToEnd;

public sealed class SdkFaultTests
{
    [Theory]
    [InlineData("Sdk.InitCode=10000", "Init sdk error!!! 10000")]
    [InlineData("Sdk.PackageInfo=null", "KXPackageInfo is null")]
    public void A_platform_that_does_not_start_says_so_in_the_log(string setting, string line)
    {
        using var machine = new Machine();
        using (Client client = machine.StartToStay("--set", setting))
            client.WaitFor(line);
        machine.Play().Dispose();
    }
}
