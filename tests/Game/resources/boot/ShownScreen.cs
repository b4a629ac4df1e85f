/*
 * Stands in for both start-up screens in the tests of extracting and loading. It reports at once
 * that the bar has reached its target, so no test waits for an animation, and it keeps the
 * targets, tip and version for comparison. Creating one also fills LanguageInternal with texts,
 * which the tests using it release in their Dispose.
 */
using System.Text;

namespace Game.Tests;

/// <summary>A start-up screen that only notes what it is told. Its bar is always where it should be.</summary>
internal sealed class ShownScreen : IExtractScreen, ILoadScreen
{
    private float _progress;

    public ShownScreen() => LoadTexts();

    /// <summary>Every target, in percent.</summary>
    public List<float> Targets { get; } = [];

    public string Tip { get; private set; } = "";
    public string Version { get; private set; } = "";
    public bool IsShown { get; private set; } = true;

    public void Show(bool show) => IsShown = show;
    public bool ProgressReached() => true;
    public float GetProgress() => _progress;
    /// <summary>
    /// Keeps the exact value for GetProgress but notes the rounded percentage, so that 0.225 is
    /// compared as 22.5 without a float's small error.
    /// </summary>
    public void SetProgress(float progress) => Targets.Add(MathF.Round(100 * (_progress = progress), 2));
    public void SetProgressTip(string tip) => Tip = tip;
    public void SetProgressTip(string tip, bool showProgress) => Tip = tip;
    public void SetVersionInfo(ClientVersion version) => Version = version.AppVersion;
    public void SetVersionNum(string text) { }

    /// <summary>Built-in texts that read "text" and their id.</summary>
    public static void LoadTexts()
    {
        // One id and 13 languages. The rows below repeat their type and text 13 times to match, so
        // a new column needs both counts raised.
        string[] columns =
        [
            "!IDTxt", "ZhTxt", "ZhtTxt", "EnTxt", "KoTxt", "JpTxt", "ThaTxt",
            "SpTxt", "PtTxt", "RuTxt", "FrTxt", "GeTxt", "ArTxt", "ViTxt",
        ];
        var table = $"{string.Join('\t', columns)}\r\nint{string.Concat(Enumerable.Repeat("\tstring", 13))}\r\n-\r\n";
        for (var id = 10002; id <= 10049; id++)
            table += id + string.Concat(Enumerable.Repeat($"\ttext {id}", 13)) + "\r\n";

        LanguageInternal.InitData(Encoding.UTF8.GetBytes(table));
    }
}
