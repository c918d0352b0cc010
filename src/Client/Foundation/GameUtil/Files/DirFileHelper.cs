/*
 * Creates, lists, copies and deletes folders, and supplies the parent-folder step that FileHelper
 * runs before it saves, copies or moves a file. Listing and deleting mostly start with
 * CheckFolder, which turns an empty path or a missing folder into a code before the disk
 * operation. Listed paths go through PathNormalize, so callers get forward slashes on any
 * platform. CopyFolder alone catches exceptions, logging them through FileFault.
 */
using QUON.GameUtil.ErrCode;

namespace QUON.GameUtil;

/// <summary>Folder operations. Bad arguments and missing folders return a <see cref="CErrCode"/>; I/O exceptions propagate.</summary>
public static class DirFileHelper
{
    public static int CreateDirIfNotExist(string? directoryPath)
    {
        if (string.IsNullOrEmpty(directoryPath))
            return CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR;
        // Creates missing parents too and does nothing when the folder exists, so no check is
        // needed first.
        Directory.CreateDirectory(directoryPath);
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Returns 0 when the folder holds neither files nor folders.</summary>
    public static int IsEmptyDirectory(string? directoryPath)
    {
        int code = GetFileNames(directoryPath, out string[]? files);
        if (code != CErrCode.ERR_CommonSuccess)
            return code;
        code = GetDirectories(directoryPath, out string[]? folders);
        if (code != CErrCode.ERR_CommonSuccess)
            return code;
        // Both calls succeeded, so neither array is null. A folder holding only one empty
        // subfolder gives 0 + 1 and counts as not empty.
        return files!.Length + folders!.Length > 0 ? CErrCode.ERR_ASSET_FOLDER_NOTEMPTY : CErrCode.ERR_CommonSuccess;
    }

    public static int GetFileNames(string? directoryPath, out string[]? fileList) =>
        GetFileNames(directoryPath, "*", isSearchChild: false, out fileList);

    /// <summary>
    /// The list stays null unless the code is success. A search without matches is a success with
    /// an empty array.
    /// </summary>
    public static int GetFileNames(string? directoryPath, string searchPattern, bool isSearchChild, out string[]? fileList)
    {
        fileList = null;
        int code = CheckFolder(directoryPath);
        if (code == CErrCode.ERR_CommonSuccess)
            fileList = Array.ConvertAll(Directory.GetFiles(directoryPath!, searchPattern, Depth(isSearchChild)), FilePathHelper.PathNormalize);
        return code;
    }

    public static int GetDirectories(string? directoryPath, out string[]? dirList)
    {
        dirList = null;
        int code = CheckFolder(directoryPath);
        if (code == CErrCode.ERR_CommonSuccess)
            dirList = Array.ConvertAll(Directory.GetDirectories(directoryPath!), FilePathHelper.PathNormalize);
        return code;
    }

    /// <summary>Unlike the other overload, this throws when the folder is missing.</summary>
    public static int GetDirectories(string directoryPath, string searchPattern, bool isSearchChild, out string[] fileList)
    {
        // There is no CheckFolder call here, so success is the only code this overload can return.
        fileList = Array.ConvertAll(Directory.GetDirectories(directoryPath, searchPattern, Depth(isSearchChild)), FilePathHelper.PathNormalize);
        return CErrCode.ERR_CommonSuccess;
    }

    /// <summary>Returns 0 when the folder holds a file that matches the pattern.</summary>
    public static int Contains(string? directoryPath, string searchPattern, bool isSearchChild = false)
    {
        // A missing folder and a folder without a match give different codes, so callers can tell
        // them apart.
        int code = GetFileNames(directoryPath, searchPattern, isSearchChild, out string[]? files);
        if (code != CErrCode.ERR_CommonSuccess)
            return code;
        return files!.Length == 0 ? CErrCode.ERR_BASE_FILE_NO_EXIST_ERROR : CErrCode.ERR_CommonSuccess;
    }

    /// <summary>
    /// A missing folder returns ERR_ASSET_FOLDER_NOTEXIST, not success. With recursive false, a
    /// folder that still has contents makes Directory.Delete throw.
    /// </summary>
    public static int DeleteDir(string? directoryPath, bool recursive = true)
    {
        int code = CheckFolder(directoryPath);
        if (code == CErrCode.ERR_CommonSuccess)
            Directory.Delete(directoryPath!, recursive);
        return code;
    }

    /// <summary>Copies a folder recursively, overwriting files. A failure returns a code and leaves the partial copy.</summary>
    public static int CopyFolder(string? scrDirectoryPath, string? desDirectoryPath)
    {
        try
        {
            int code = CreateDirIfNotExist(desDirectoryPath);
            if (code != CErrCode.ERR_CommonSuccess)
                return code;
            if (!Directory.Exists(scrDirectoryPath))
                return CErrCode.ERR_ASSET_FOLDER_NOTEXIST;
            // Lists everything before copying, because the destination may be inside the source.
            foreach (FileSystemInfo entry in new DirectoryInfo(scrDirectoryPath).GetFileSystemInfos("*", SearchOption.AllDirectories))
            {
                // Rebuilds the entry's place below the destination: copying "a" to "x" turns
                // "a/b/c.txt" into "x/b/c.txt". FullName is absolute, but GetRelativePath resolves
                // a relative source against the current directory, so both forms work.
                string target = Path.Combine(desDirectoryPath!, Path.GetRelativePath(scrDirectoryPath, entry.FullName));
                // File.Copy does not create folders, so they are made here, which also carries
                // over empty ones.
                if (entry is DirectoryInfo)
                    Directory.CreateDirectory(target);
                else
                    File.Copy(entry.FullName, target, overwrite: true);
            }

            return CErrCode.ERR_CommonSuccess;
        }
        catch (Exception e)
        {
            // Also covers a failure to create the destination, since that call is inside the try
            // block.
            return FileFault.Report(e, CErrCode.ERR_ASSET_FILE_COPY_ERROR);
        }
    }

    /// <summary>Creates a file's parent folder. A bare file name is an argument error.</summary>
    internal static int CreateParent(string? filePath) =>
        CreateDirIfNotExist(FilePathHelper.GetDirectoryName(FilePathHelper.PathNormalize(filePath)));

    /// <summary>
    /// Directory.Exists is false for a path that names a file, so such a path is reported as a
    /// missing folder.
    /// </summary>
    private static int CheckFolder(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return CErrCode.ERR_ASSET_FILE_ARGUMENT_ERROR;
        return Directory.Exists(path) ? CErrCode.ERR_CommonSuccess : CErrCode.ERR_ASSET_FOLDER_NOTEXIST;
    }

    private static SearchOption Depth(bool below) => below ? SearchOption.AllDirectories : SearchOption.TopDirectoryOnly;
}
