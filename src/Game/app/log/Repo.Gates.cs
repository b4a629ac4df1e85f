/*
 * Decides which log types are on and carries the type of a tested gate to the line that follows.
 * Each type has a set of EOutputType bits in _logSwitch, and any one of them opens it. A gate such
 * as IsUI goes through IsOpen, which needs both IsLog and the switch and then leaves its type in
 * tempType. Add collects it with TakeType, so gate and line must run on the same thread, with no
 * other line between them.
 */
namespace Meridel;

// Gates are tested before a message is built. An open gate also names the type of the next
// untyped line of its thread.
public sealed partial class Repo
{
    /// <summary>
    /// Covers the indices 0 to 98, so ALL (99) has no switch: it reads as 0, and setting it does
    /// nothing.
    /// </summary>
    private const int SwitchCount = 99;

    /// <summary>
    /// Must get no initializer, which would run on one thread only. Each thread starts at 0, which
    /// is NULL.
    /// </summary>
    [ThreadStatic] private static ELogType tempType; // NULL = none
    private static bool _traceAll;
    private static string _traceUI = "";

    private readonly uint[] _logSwitch = new uint[SwitchCount];

    public static bool IsLog => DebugOption.isUseLog;

    public static bool IsInit => IsOpen(ELogType.Init);
    public static bool IsLoad => IsOpen(ELogType.Load);
    public static bool IsSDK => IsOpen(ELogType.SDK);
    public static bool IsNetEvent => IsOpen(ELogType.NetEvent);
    public static bool IsNetMsg => IsOpen(ELogType.NetMsg);
    public static bool IsUI => IsOpen(ELogType.UI);
    public static bool IsEffect => IsOpen(ELogType.Effect);
    public static bool IsTemp => IsOpen(ELogType.Temp);
    public static bool IsTask => IsOpen(ELogType.Task);
    public static bool IsShop => IsOpen(ELogType.Shop);
    public static bool IsFight => IsOpen(ELogType.Fight);

    /// <summary>Whether what happens to the UI element of this name is logged.</summary>
    public static bool IsTraceUI(string name) =>
        _traceUI.Length > 0 && (_traceAll || _traceUI == name) && IsOpen(ELogType.UI);

    /// <summary>The UI element to watch, "ALL" or empty for none.</summary>
    public static string TraceUI
    {
        get => _traceUI;
        set
        {
            _traceUI = value ?? "";
            _traceAll = _traceUI == "ALL";
        }
    }

    /// <summary>
    /// AsWarning alone also counts as on. Without a log, only showAllLog opens a type.
    /// </summary>
    public static bool IsSwitchOn(ELogType type) =>
        DebugOption.showAllLog || I is { } log && log.GetLogSwitch(type) != 0;

    /// <summary>
    /// Other values give an empty name, where a plain ToString would give "ALL" or, for 50, "50".
    /// </summary>
    public static string ELogTypeToString(ELogType eType) =>
        eType is >= ELogType.NULL and <= ELogType.Fight ? eType.ToString() : "";

    public uint GetLogSwitch(ELogType type) => (uint)type < SwitchCount ? _logSwitch[(int)type] : 0;
    public bool IsSwitchOn(ELogType type, EOutputType eType) => (GetLogSwitch(type) & (uint)eType) != 0;
    public string GetSwitchString(ELogType type) => GetLogSwitch(type) != 0 ? "ON" : "off";

    public void AddLogSwitch(ELogType eType, uint flag) => SetLogSwitch(eType, GetLogSwitch(eType) | flag);
    public void RemoveLogSwitch(ELogType eType, EOutputType flag) => SetLogSwitch(eType, GetLogSwitch(eType) & ~(uint)flag);
    public void DeleteLogSwitch(ELogType eType) => SetLogSwitch(eType, 0);
    /// <summary>
    /// Off and on again does not restore the bits: 6 (ToNet and ToScreen) goes to 0 and then to 4.
    /// </summary>
    public void SwitchLog(ELogType type) => SetLogSwitch(type, GetLogSwitch(type) != 0 ? 0 : (uint)EOutputType.ToScreen);

    /// <summary>Sets a type's switch from a row of settings; of each mask only its own bit counts.</summary>
    public void ReLoad(string name, bool isInPhone, uint isToNet, uint isToEditor)
    {
        try
        {
            var type = Enum.Parse<ELogType>(name);
            // Replaces all bits, ToScreen and AsWarning included; a false isInPhone leaves the
            // switch as it was. isToNet 2 with isToEditor 1 gives 3, while isToNet 1 adds nothing.
            if (isInPhone)
                SetLogSwitch(type, isToNet & (uint)EOutputType.ToNet | isToEditor & (uint)EOutputType.ToEditor);
        }
        catch (Exception e) when (e is ArgumentException or OverflowException)
        {
            LogError($"Repo Read Csv Error  Csv.Data.Name: {name}...Exception : {e}");
        }
    }

    private void SetLogSwitch(ELogType type, uint value)
    {
        if ((uint)type < SwitchCount)
            _logSwitch[(int)type] = value;
    }

    private static bool IsOpen(ELogType type)
    {
        if (!IsLog || !IsSwitchOn(type))
            return false;

        tempType = type;
        return true;
    }

    private static ELogType TakeType(ELogType type)
    {
        // The name is cleared whatever type the line has, so it cannot reach a second line.
        var named = tempType;
        tempType = ELogType.NULL;
        return type == ELogType.Temp && named != ELogType.NULL ? named : type;
    }
}
