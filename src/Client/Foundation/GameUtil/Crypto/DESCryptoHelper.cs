using System.Security.Cryptography;
using System.Text;
using Engine.Application;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil.Crypto;

/// <summary>DES-CBC with one shared key of eight ASCII characters. DES is weak: use it only where a peer requires it.</summary>
public class DESCryptoHelper : SingletonBase<DESCryptoHelper>
{
    private static string? key;

    static DESCryptoHelper() => App.Ended += static () => key = null;

    /// <summary>The key; defaults to the setting "Crypto.DesKey".</summary>
    public string KeyValue
    {
        get => key ??= Settings.Text("Crypto.DesKey");
        set => key = value ?? "";
    }

    public int Encrypt(byte[] ToEncrypt, out byte[]? encrypted) =>
        Transform(static (des, data) => des.EncryptCbc(data, des.Key), ToEncrypt, out encrypted);

    public int Decrypt(byte[] ToDecrypt, out byte[]? decrypted) =>
        Transform(static (des, data) => des.DecryptCbc(data, des.Key), ToDecrypt, out decrypted);

    /// <summary>Generates a random key. It is stored as ASCII, so bytes above 127 become "?".</summary>
    public int GenerateKey()
    {
        using var des = DES.Create();
        KeyValue = Encoding.ASCII.GetString(des.Key);
        return CErrCode.ERR_CommonSuccess;
    }

    private int Transform(Func<DES, byte[], byte[]> transform, byte[] data, out byte[]? result)
    {
        result = null;
        string text = KeyValue;
        if (text.Length == 0)
            return CErrCode.ERR_BASE_DES_PARAMETER_ERROR;
        using var des = DES.Create();
        des.Key = Encoding.UTF8.GetBytes(text);
        result = transform(des, data);
        return CErrCode.ERR_CommonSuccess;
    }
}
