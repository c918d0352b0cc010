/*
 * Turns text into Base64 messages laid out as nonce, tag, ciphertext, and back. Encrypt creates
 * the key file on first need, while Decrypt only reads it, so a missing key makes decryption
 * return null. Both methods must agree on the layout and the lengths.
 */
using System.Security.Cryptography;
using System.Text;

namespace ClientKit;

/// <summary>Encrypts locally stored strings with AES-GCM, using a random per-installation key that is kept in a file.</summary>
internal sealed class LocalCipher(string keyFile)
{
    private const int KeyLength = 32, NonceLength = 12, TagLength = 16;

    public string Encrypt(string text)
    {
        byte[] plain = Encoding.UTF8.GetBytes(text);
        // For 5 bytes of text this is 12 + 16 + 5 = 33 bytes, or 44 Base64 characters.
        byte[] message = new byte[NonceLength + TagLength + plain.Length];
        Span<byte> nonce = message.AsSpan(0, NonceLength);
        RandomNumberGenerator.Fill(nonce);
        // A new key replaces a missing or wrongly sized one; messages encrypted under the previous
        // key then decrypt to null.
        using var cipher = new AesGcm(ReadKey() ?? MakeKey(), TagLength);
        cipher.Encrypt(nonce, plain, message.AsSpan(NonceLength + TagLength), message.AsSpan(NonceLength, TagLength));
        return Convert.ToBase64String(message);
    }

    /// <summary>Returns the plaintext, or null if the input is damaged or wasn't encrypted with this installation's key.</summary>
    public string? Decrypt(string encrypted)
    {
        // Base64 decodes 4 characters to at most 3 bytes, so the input's length is always enough
        // room.
        Span<byte> message = new byte[encrypted.Length];
        // Exactly 28 bytes is valid: it is the encryption of an empty text.
        if (!Convert.TryFromBase64String(encrypted, message, out int length) || length < NonceLength + TagLength || ReadKey() is not { } key)
            return null;
        byte[] plain = new byte[length - NonceLength - TagLength];
        try
        {
            using var cipher = new AesGcm(key, TagLength);
            cipher.Decrypt(message[..NonceLength], message[(NonceLength + TagLength)..length], message.Slice(NonceLength, TagLength), plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (AuthenticationTagMismatchException)
        {
            return null;
        }
    }

    private byte[]? ReadKey()
    {
        if (!File.Exists(keyFile))
            return null;
        byte[] key = File.ReadAllBytes(keyFile);
        return key.Length == KeyLength ? key : null;
    }

    private byte[] MakeKey()
    {
        byte[] key = RandomNumberGenerator.GetBytes(KeyLength);
        Directory.CreateDirectory(Path.GetDirectoryName(keyFile)!);
        // CreateNew fails if the file exists, and the Unix mode applies only when a file is
        // created, so any old file must go first.
        File.Delete(keyFile);
        var ownerOnly = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            ownerOnly.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new FileStream(keyFile, ownerOnly);
        file.Write(key);
        return key;
    }
}
