namespace Meridel;

// Many files, one after the other, for a thread of its own.
public static partial class LzmaCompression
{
    public enum ProcessType { PT_COMPRESS, PT_DECOMPRESS }

    /// <summary>Called on the working thread after each file; files count from 1.</summary>
    public delegate void OnUpdateFileProgress(
        string strInputFile, string strOutputFile, int nCurrentFile, int nMaxFile, LZMA_RESULT eResult, bool bAllFinish);

    public sealed class ThreadParam
    {
        public ProcessType m_eProcessType;
        public readonly List<(string Input, string Output)> m_aFilesPath = [];
        public OnUpdateFileProgress? m_cFileProgress;

        /// <summary>An output has found no room.</summary>
        internal bool IsDiskFull { get; set; }

        public void AddFileInfo(string strInputFile, string strOutputFile) => m_aFilesPath.Add((strInputFile, strOutputFile));
    }

    /// <summary>A file that fails does not stop the others.</summary>
    public static void ProcessFileListLzma(object? cParam)
    {
        if (cParam is not ThreadParam order)
            return;

        var files = order.m_aFilesPath;
        if (files.Count == 0)
            order.m_cFileProgress?.Invoke("", "", 0, 0, LZMA_RESULT.LR_FAILED, false);

        for (var i = 0; i < files.Count; i++)
        {
            var (input, output) = files[i];
            var result = order.m_eProcessType switch
            {
                ProcessType.PT_COMPRESS => Convert(input, output, PackWhole, order),
                ProcessType.PT_DECOMPRESS => Convert(input, output, UnpackWhole, order),
                _ => LZMA_RESULT.LR_FAILED,
            };
            order.m_cFileProgress?.Invoke(input, output, i + 1, files.Count, result, i == files.Count - 1);
        }
    }
}
