using System.Collections;
using System.Globalization;

namespace Meridel;

/// <summary>Voice messages. Scripts may call all of it, but this build has no service that would carry them.</summary>
public sealed class IMClientManager : Component
{
    /// <summary>Where the voice files lie.</summary>
    public static string? m_dirPath { get; private set; }

    public static bool UseSDK() => false;
    public static bool IsLogin() => false;

    /// <param name="data">What the operation needs besides its name.</param>
    public static void SendToAndroid(string methodName, Dictionary<string, object?>? data) =>
        OutsideServices.Native.SendVoice(NativeSDKManager.Request(methodName, data));

    /// <summary>The milliseconds of the clock as a name, followed by the ending.</summary>
    public static string GetRandomFileName(string format) =>
        TimeProvider.System.GetLocalNow().Millisecond.ToString(CultureInfo.InvariantCulture) + format;

    public static void InitSDK(Dictionary<string, object?>? data) { }
    public static void Login(string appToken, string userToken) { }
    public static void Logout() { }
    public static void StartRecord(string connectPersonID, bool isGroup, bool isNeed2Txt, string extra) { }
    public static void StopRecord() { }
    public static void CancelRecord() { }
    public static void SendAudioMsg(string connectPersonID, bool isGroup, bool isNeed2Txt, string extra) { }
    public static void PlaySound(string audioFilePath, string msgID) { }
    public static void StopPlay() { }

    public static IEnumerator StopRecordToNative()
    {
        yield break;
    }

    // Called by the native side.
    public void InitCallback(string arg) { }
    public void LoginCallback(string arg) { }
    public void LogoutCallback(string arg) { }
    public void RecordCallback(string arg) { }
    public void SendCallback(string arg) { }
    public void ReceiveMsgCallback(string arg) { }
    public void PlaySoundCallback(string arg) { }

    protected override void OnCreated()
    {
        if (UseSDK())
            Node.KeepAcrossScenes();
    }

    protected override void OnStarted()
    {
        if (App.Platform is Platform.Android or Platform.Ios)
            InitSDK([]);

        m_dirPath = Path.Join(Utility.GetUserRootPath(true), "ChatAudio");
        Directory.CreateDirectory(OwnFolders.Writable(m_dirPath));
    }
}
