namespace Meridel;

/// <summary>The subject a log line belongs to.</summary>
public enum ELogType
{
    NULL, Init, Load, SDK, NetEvent, NetMsg, NetDetail, Exception, Mem, UI, Camera,
    Renderer, Model, Effect,
    /// <summary>Untyped: the line takes the type of the gate that was tested before it.</summary>
    Temp,
    Info, Task, Stage, Chat, Friend, Shop, Fight,
    ALL = 99,
}

public enum ELogLevel { Log, Warning, Assert, Error, Upload, Exception }

/// <summary>The bits of a log type's switch.</summary>
[Flags]
public enum EOutputType : uint
{
    ToNone = 0,
    ToEditor = 1,
    ToNet = 2,
    ToScreen = 4,
    AsWarning = 8,
}
