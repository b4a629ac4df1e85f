namespace Meridel;

/// <summary>The part of the game that is written for one kind of machine.</summary>
internal interface INativeSide
{
    /// <summary>From now on the manager takes what this side tells by itself.</summary>
    void Start(NativeSDKManager manager);

    /// <summary>A JSON object with the name of the operation as "methodName".</summary>
    void Send(string request);

    /// <summary>The same for voice messages.</summary>
    void SendVoice(string request);

    /// <summary>"wifi", "2g", "3g" or "4g"; anything else is no connection.</summary>
    string? GetNetType();
}
