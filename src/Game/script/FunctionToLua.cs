namespace Meridel;

/// <summary>A moment of local time, for calendars in scripts.</summary>
public sealed class TimeDate
{
    public int year, month, day, hour, currentMonthMaxDay;
}

/// <summary>Small services for scripts.</summary>
public static class FunctionToLua
{
    // Digits that nobody takes for another.
    private const string NumberDigits = "ZY23456789ABCDEFGHJKLMNPQRSTUVWX";

    private static readonly int[] monthDays = [31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];

    /// <summary>Called when the player wants to place a card that costs more than there is.</summary>
    public static Action? UseCardEnergyNotEnough = () => { };

    public static uint UINT_MAX => uint.MaxValue;

    public static bool BitOperation(int number, int bit) => (number >> bit & 1) != 0;

    public static int GetHighBitData(int number) => number >>> 16;

    public static int GetLowBitData(int number) => number & 0xFFFF;

    public static TimeDate GetTimeDate()
    {
        var now = Now;
        return new TimeDate
        {
            year = now.Year,
            month = now.Month,
            day = now.Day,
            hour = now.Hour,
            currentMonthMaxDay = monthDays[now.Month - 1],
        };
    }

    public static long CurDaySecond => (long)Now.TimeOfDay.TotalSeconds;

    /// <summary>Seconds of a calendar of the scripts' own, whose days begin at eight in the morning.</summary>
    public static long CurDayTotalSecond => Now.AddYears(-1969).AddHours(16).Ticks / TimeSpan.TicksPerSecond;

    /// <summary>Of several bases the last; zero when he has none.</summary>
    public static Vector3 GetBasePosition(int playerID) => BasesOf(playerID) is [.., var last] ? last.Unit.Position : Vector3.Zero;

    /// <summary>Takes all hit points from his bases.</summary>
    public static void SetBaseDeath(int playerID)
    {
        foreach (var entry in BasesOf(playerID))
            entry.Unit.Agent?.HP = 0;
    }

    public static LuaScript? Acquire(string scriptName) => LuaScript.Acquire(scriptName);

    /// <summary>Passes the arguments as one list.</summary>
    public static void ScriptCall(LuaScript? script, string funcName, params object?[] args) => script?.Action(funcName, args);

    public static void ScriptCallbool(LuaScript? script, string funcName, bool args) => script?.Action(funcName, args);

    public static void ReleaseScript(LuaScript? script) => LuaScript.Release(script);

    /// <summary>A player's number as people write it: "#" and digits to base 32.</summary>
    public static string UInt10To32(uint value)
    {
        var text = "";
        do
        {
            text = NumberDigits[(int)(value % 32)] + text;
            value /= 32;
        }
        while (value > 0);

        return "#" + text;
    }

    /// <summary>0 for a text that is no player's number.</summary>
    public static uint UInt32To10(string? szValue)
    {
        var text = szValue?.ToUpperInvariant() ?? "";
        if (text.Length is < 2 or > 8 || text[0] != '#' || text.Length == 8 && text[1] is not ('Y' or '2' or '3'))
            return 0;

        var value = 0u;
        foreach (var c in text.AsSpan(text.LastIndexOf('#') + 1))
        {
            var digit = NumberDigits.IndexOf(c);
            if (digit < 0)
                return 0;

            value = value * 32 + (uint)digit;
        }

        return value;
    }

    public static bool IsCurrentUseHighGfxQuality() => GraphicsDetailsUtil.CurrentUsedQuality > GraphicsDetailsUtil.EQuality.Medium;

    /// <summary>The player's own choice, which is kept.</summary>
    public static void SetupGfxQualityToHighOrLow(bool high) =>
        GraphicsDetailsUtil.SetupGfxQuality(
            high ? GraphicsDetailsUtil.EQuality.High : GraphicsDetailsUtil.EQuality.Low, bSaveChange: true);

    public static void AutoSetupGfxQuality() => GraphicsDetailsUtil.AutoSetupGfxQuality();

    /// <summary>Blurs the scene behind the interface, where its camera can.</summary>
    public static void OpenUIBlur(bool value) => BlurBehind.Instance?.Enabled = value;

    private static List<RoomPlayer.UnitWrapper> BasesOf(int playerId) =>
        Room.Current?.GetPlayer(playerId)?.Units.FindAll(entry => entry.Unit.IsStockadeType()) ?? [];

    private static DateTime Now => LuaManager.Time.GetLocalNow().DateTime;
}
