/*
 * Encrypts with the public key and decrypts with the private one, both held as XML text in static
 * fields. Encrypt and Decrypt fetch their key through its property and pass the RSA call to
 * Transform, which imports the key and turns exceptions into an error code. GenerateKey replaces
 * both keys in memory only, so a caller that needs the pair later must store it.
 */
using System.Security.Cryptography;
using Engine.Application;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.Crypto;

/// <summary>RSA with PKCS#1 v1.5 padding and one shared key pair in XML format.</summary>
public class RSACryptoHelper : SingletonBase<RSACryptoHelper>
{
    private const int KeyBits = 1024;

    /// <summary>
    /// Null means not loaded yet, so the next read takes the setting. An empty string means no key
    /// and keeps the setting from being read again.
    /// </summary>
    private static string? publicKey;
    private static string? privateKey;

    static RSACryptoHelper() => App.Ended += static () => publicKey = privateKey = null;

    /// <summary>Defaults to the setting "Crypto.RsaPublicKey".</summary>
    public string PublicKey
    {
        get => publicKey ??= Settings.Text("Crypto.RsaPublicKey");
        set => publicKey = value ?? "";
    }

    /// <summary>Defaults to the setting "Crypto.RsaPrivateKey".</summary>
    public string PrivateKey
    {
        get => privateKey ??= Settings.Text("Crypto.RsaPrivateKey");
        set => privateKey = value ?? "";
    }

    /// <summary>
    /// Padding takes 11 bytes, so a 1024-bit key accepts at most 128 - 11 = 117 bytes; longer input
    /// ends in Transform's error code.
    /// </summary>
    public int Encrypt(byte[] ToEncrypt, out byte[]? encrypted)
    {
        encrypted = null;
        string key = PublicKey;
        return key.Length == 0
            ? CErrCode.ERR_BASE_RSA_PARAMETER_ERROR
            : Transform(key, rsa => rsa.Encrypt(ToEncrypt, RSAEncryptionPadding.Pkcs1), ref encrypted);
    }

    public int Decrypt(byte[] ToDecrypt, out byte[]? decrypted)
    {
        decrypted = null;
        string key = PrivateKey;
        return key.Length == 0
            ? CErrCode.ERR_BASE_BIT_PARAMETER_ERROR
            : Transform(key, rsa => rsa.Decrypt(ToDecrypt, RSAEncryptionPadding.Pkcs1), ref decrypted);
    }

    public int GenerateKey()
    {
        // Clears the old pair first, so a failed generation leaves no key in use rather than an
        // outdated one.
        PublicKey = PrivateKey = "";
        try
        {
            using var rsa = RSA.Create(KeyBits);
            string both = rsa.ToXmlString(includePrivateParameters: true);
            PublicKey = rsa.ToXmlString(includePrivateParameters: false);
            PrivateKey = both;
            return CErrCode.ERR_CommonSuccess;
        }
        catch (CryptographicException e)
        {
            Log.Warning($"RSA key generation failed: {e.Message}");
            return CErrCode.ERR_BASE_RSA_GENERATEKEY_ERROR;
        }
    }

    /// <summary>
    /// Assigns result only when the transform returns, so after a failure it keeps the null set by
    /// the caller.
    /// </summary>
    private static int Transform(string key, Func<RSA, byte[]> transform, ref byte[]? result)
    {
        try
        {
            using var rsa = RSA.Create();
            rsa.FromXmlString(key);
            result = transform(rsa);
            return CErrCode.ERR_CommonSuccess;
        }
        catch (Exception e)
        {
            // Log only the exception type: the message may quote the key.
            Log.Warning($"RSA failed with {e.GetType().Name}: the key does not load, or the data does not fit it.");
            return CErrCode.ERR_BASE_RSA_PARAMETER_ERROR;
        }
    }
}
