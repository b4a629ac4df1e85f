using System.Globalization;
using System.Text;
using static Meridel.ResourceUpdateManager;

namespace Meridel;

/// <summary>"update.assets": one file a line, as path,hash,size,MD5 flag,compressed flag.</summary>
internal static class UpdateList
{
    /// <summary>Fills the map in the order of the lines. What has not five fields is no file.</summary>
    public static void Read(string text, Dictionary<string, UpdateInfo> files)
    {
        foreach (var line in text.AsSpan().EnumerateLines())
        {
            if (line.ToString().Split(',') is not [var path, var hash, var size, var isMd5, var isCompressed])
                continue;

            if (!files.TryAdd(path, new UpdateInfo(path, hash, Number(size), Number(isMd5), Number(isCompressed))))
                Repo.LogWarning("Found duplicated files in update file list: " + path);
        }
    }

    public static byte[] Write(IEnumerable<UpdateInfo> files)
    {
        var text = new StringBuilder();
        foreach (var f in files)
            text.Append(
                CultureInfo.InvariantCulture,
                $"{f.m_strPath},{f.m_strHashString},{f.m_nSize},{f.m_nUsedMd5Hash},{f.m_nCompressed}\n");

        return Encoding.UTF8.GetBytes(text.ToString());
    }

    private static int Number(string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;
}
