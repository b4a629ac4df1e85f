namespace Meridel;

// Six taps in the right places, neither hasty nor slow, open the console.
public sealed partial class DebugManager
{
    private const int MAX_HIT_DATA = 6;
    private const float LeastTapGap = 0.3f, MostTapGap = 4; // seconds

    private readonly HitData[] hitHistory = new HitData[MAX_HIT_DATA];
    private int hitIndex = -1; // of the last tap that counted
    private int cmdPassPos;

    private readonly record struct HitData(Vector2 pos, float time);

    public void InitHack()
    {
        Array.Clear(hitHistory);
        hitIndex = -1;
    }

    /// <summary>A tap, in pixels from the upper left corner.</summary>
    public void checkHack(float x, float y)
    {
        if (DebugOption.useHotKey || DebugOption.Code is not { } code)
            return;

        var point = new Vector2(x, y);
        if (ConsoleCode.NinthAt(point) != code.Taps[hitIndex + 1])
        {
            InitHack();
            return;
        }

        hitHistory[++hitIndex] = new HitData(point, Clock.RealNow);
        if (hitIndex < MAX_HIT_DATA - 1)
            return;

        DebugOption.useHotKey = AreTapsInTime();
        InitHack();
    }

    void IEveryFrame.EveryFrame()
    {
        if (Input.TouchCount == 1 && Input.GetTouch(0) is { Phase: TouchPhase.Ended } tap)
            checkHack(tap.Position.X, App.ScreenSize.Y - tap.Position.Y);
    }

    private bool AreTapsInTime()
    {
        for (var i = 1; i < hitHistory.Length; i++)
        {
            if (hitHistory[i].time - hitHistory[i - 1].time is < LeastTapGap or > MostTapGap)
                return false;
        }

        return true;
    }

    // The whole sequence unlocks nothing; it only begins again.
    private void JudgeInputOpenCMDPass(int value)
    {
        var OpenCMD = DebugOption.Code?.Buttons;
        cmdPassPos = value == OpenCMD?[cmdPassPos] ? (cmdPassPos + 1) % OpenCMD.Length : 0;
    }
}
