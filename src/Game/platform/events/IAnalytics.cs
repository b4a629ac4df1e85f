namespace Meridel;

/// <summary>Counts what players do.</summary>
internal interface IAnalytics
{
    /// <summary>Looks whether the machine has all that the service needs. Answers on any thread.</summary>
    void Check(Action<AnalyticsStatus> done);

    /// <summary>From now on what it gets is collected.</summary>
    void Enable();

    void SetUserId(string userId);
    void SetUserProperty(string name, string value);
    void LogEvent(string name, params (string Name, object Value)[] parameters);
}

internal enum AnalyticsStatus
{
    Available = 0,
    Disabled = 1,
    Invalid = 2,
    Missing = 3,
    NoPermission = 4,
    NeedsUpdate = 5,
    IsUpdating = 6,
    Unavailable = 7,
}
