/*
 * Loads, saves, copies and measures single files, answering with a code and handing results back
 * through out parameters. Reading and writing go through Read and Write, which run the given
 * delegate, catch what it throws and log it under the public method's name. CopyFile, MoveFile and
 * DeleteFile call File directly, so their I/O exceptions reach the caller. Saving, copying and
 * moving first create the target's folder through DirFileHelper.
 */
using System.Runtime.CompilerServices;
using System.Text;
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil;

/// <summary>Whole-file operations that return a <see cref="CErrCode"/>. Text defaults to UTF-8 and is written without a byte-order mark.</summary>
public static class FileHelper
{
    /// <summary>
    /// File.Exists is false for null or an empty path, so those also count as not found. A
    /// byte-order mark in the file takes precedence over the given encoding.
    /// </summary>
    public static int LoadFile(string? path, out string content, Encoding? encoding = null)
    {
        content = "";
        return File.Exists(path)
            ? Read(() => File.ReadAllText(path, encoding ?? Encoding.UTF8), ref content)
            : CErrCode.ERR_ASSET_FILE_NOT_FOUND;
    }

    /// <summary>Reads all bytes of a file. <paramref name="encoding"/> is ignored.</summary>
    public static int LoadByteFile(string? path, out byte[]? content, Encoding? encoding = null)
    {
        content = null;
        return File.Exists(path) ? Read(() => File.ReadAllBytes(path), ref content) : CErrCode.ERR_ASSET_FILE_NOT_FOUND;
    }

    /// <summary>
    /// Null content is passed on as null: File.WriteAllBytes throws on it, and Write turns that
    /// into ERR_ASSET_FILE_RW_ERROR.
    /// </summary>
    public static int SaveFile(string? path, string? content, Encoding? encoding = null) =>
        SaveByteFile(path, content == null ? null : (encoding ?? Encoding.UTF8).GetBytes(content));

    /// <summary>Writes a file, creating its folder. <paramref name="encoding"/> is ignored.</summary>
    public static int SaveByteFile(string? path, byte[]? content, Encoding? encoding = null)
    {
        // For "data/a.txt" this creates "data". For a bare "a.txt" the parent is empty, so the
        // argument error comes back and nothing is written.
        int code = DirFileHelper.CreateParent(path);
        return code != CErrCode.ERR_CommonSuccess ? code : Write(() => File.WriteAllBytes(path!, content!));
    }

    /// <summary>Creates an empty file; an existing file is left unchanged.</summary>
    public static int CreateFile(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR;
        // OpenOrCreate does not truncate, so a file that appears after the check keeps its
        // content. The folder is not created; if it is missing, the result is
        // ERR_ASSET_FILE_RW_ERROR.
        return File.Exists(path) ? CErrCode.ERR_CommonSuccess : Write(() => new FileStream(path, FileMode.OpenOrCreate).Dispose());
    }

    public static int AppendFile(string? path, string content, Encoding? encoding = null)
    {
        if (string.IsNullOrEmpty(path))
            return CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR;
        // Creates the file when it is missing, but not its folder.
        return Write(() => File.AppendAllBytes(path, (encoding ?? Encoding.UTF8).GetBytes(content)));
    }

    public static int CopyFile(string? sourceFilePath, string? descFilePath, bool overwrite = true)
    {
        int code = PrepareTransfer(sourceFilePath, descFilePath);
        // With overwrite false, an existing target makes File.Copy throw.
        if (code == CErrCode.ERR_CommonSuccess)
            File.Copy(sourceFilePath!, descFilePath!, overwrite);
        return code;
    }

    /// <summary>Moves a file, replacing an existing target in a single step.</summary>
    public static int MoveFile(string? sourceFilePath, string? descFilePath)
    {
        int code = PrepareTransfer(sourceFilePath, descFilePath);
        if (code == CErrCode.ERR_CommonSuccess)
            File.Move(sourceFilePath!, descFilePath!, overwrite: true);
        return code;
    }

    public static int DeleteFile(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR;
        // A file that is already gone counts as success.
        if (File.Exists(path))
            File.Delete(path);
        return CErrCode.ERR_CommonSuccess;
    }

    public static int GetLineCount(string? path, out int linecount)
    {
        linecount = 0;
        // Counting inside the delegate lets Read catch errors that occur midway. A final line
        // break adds no line: "a\nb\n" gives 2.
        return string.IsNullOrEmpty(path) ? CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR : Read(() => File.ReadLines(path).Count(), ref linecount);
    }

    /// <summary>Returns an error code for a file of 2 GiB or more, whose size overflows an int.</summary>
    public static int GetFileSize(string? path, out int fileSize)
    {
        fileSize = 0;
        return Read(
            () =>
            {
                using FileStream file = File.OpenRead(path!);
                // Without checked, 3 GiB (3221225472) would wrap to -1073741824; instead the
                // overflow is caught by Read.
                return checked((int)file.Length);
            },
            ref fileSize);
    }

    public static int ClearFile(string? path)
    {
        // The file must be deleted first, because CreateFile leaves an existing one as it is. A
        // missing file ends up created.
        int code = DeleteFile(path);
        return code != CErrCode.ERR_CommonSuccess ? code : CreateFile(path);
    }

    private static int PrepareTransfer(string? source, string? target)
    {
        if (string.IsNullOrEmpty(source) || string.IsNullOrEmpty(target))
            return CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR;
        // The source is checked first, so a missing one does not leave a new target folder behind.
        return File.Exists(source) ? DirFileHelper.CreateParent(target) : CErrCode.ERR_ASSET_FILE_NOT_FOUND;
    }

    /// <summary>
    /// The compiler fills operation with the calling method's name. It is passed on explicitly, or
    /// the log would say "Read". On failure, result keeps the caller's default.
    /// </summary>
    private static int Read<R>(Func<R> read, ref R result, [CallerMemberName] string operation = "")
    {
        try
        {
            result = read();
            return CErrCode.ERR_CommonSuccess;
        }
        catch (Exception e)
        {
            return FileFault.Report(e, CErrCode.ERR_ASSET_FILE_RW_ERROR, operation);
        }
    }

    /// <summary>
    /// Undoes nothing on failure, so a partly written file can remain.
    /// </summary>
    private static int Write(Action write, [CallerMemberName] string operation = "")
    {
        try
        {
            write();
            return CErrCode.ERR_CommonSuccess;
        }
        catch (Exception e)
        {
            return FileFault.Report(e, CErrCode.ERR_ASSET_FILE_RW_ERROR, operation);
        }
    }
}
