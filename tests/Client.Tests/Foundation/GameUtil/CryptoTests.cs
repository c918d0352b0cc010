using System.Security.Cryptography;
using Engine.Hosting;
using QUON.GameUtil.Crypto;

namespace Client.Tests.Foundation.GameUtil;

public sealed class CryptoTests
{
    [Fact]
    public void Des_round_trips_and_rejects_bad_keys()
    {
        using var host = new HeadlessHost();
        DESCryptoHelper des = DESCryptoHelper.GetInstance();
        Assert.Equal((-15002, null), (des.Encrypt([], out byte[]? result), result));

        des.KeyValue = "8 chars!";
        Assert.Equal(0, des.Encrypt("12345678"u8.ToArray(), out byte[]? encrypted));
        Assert.Equal(16, encrypted!.Length);
        Assert.Equal(0, des.Decrypt(encrypted, out byte[]? decrypted));
        Assert.Equal("12345678"u8, decrypted!);
        Assert.ThrowsAny<CryptographicException>(() => des.Decrypt([1, 2, 3], out _));

        Assert.Equal(0, des.GenerateKey());
        Assert.Equal((8, 0), (des.KeyValue.Length, des.Encrypt([], out encrypted)));
        Assert.Equal(8, encrypted!.Length);
        des.KeyValue = "7 chars";
        Assert.ThrowsAny<ArgumentException>(() => des.Encrypt([], out _));
    }

    [Fact]
    public void Rsa_round_trips_and_returns_codes_for_bad_input()
    {
        using var host = new HeadlessHost();
        RSACryptoHelper rsa = RSACryptoHelper.GetInstance();
        Assert.Equal(-15003, rsa.Encrypt([], out _));
        Assert.Equal(-15001, rsa.Decrypt([], out _));

        Assert.Equal(0, rsa.GenerateKey());
        Assert.Equal(243, rsa.PublicKey.Length);
        Assert.Equal(-15003, rsa.Encrypt(new byte[118], out byte[]? encrypted));
        Assert.Null(encrypted);
        Assert.Equal((0, 128), (rsa.Encrypt(new byte[117], out encrypted), encrypted!.Length));
        Assert.Equal((0, 117), (rsa.Decrypt(encrypted, out byte[]? decrypted), decrypted!.Length));
        rsa.PublicKey = "no key";
        Assert.Equal(-15003, rsa.Encrypt([], out _));
    }
}
