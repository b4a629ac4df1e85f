namespace Game.Tests;

/// <summary>Signs players in and out, and sees their files.</summary>
internal sealed class Players : IDisposable
{
    public const int Nobody = -1;

    public Players() => SignIn(Nobody);

    public TestWorld World { get; } = new();

    public void SignIn(int player) => Client.Instance.GlobalId = player;

    public string File(int player, string name) => Path.Combine(App.LiveFolder, player < 0 ? "" : $"{player}", name);

    /// <summary>In hexadecimal digits.</summary>
    public string Bytes(int player, string name) => Convert.ToHexString(System.IO.File.ReadAllBytes(File(player, name)));

    /// <summary>What happens after a frame. It is a long one, since players' files are written once a second.</summary>
    public void EndFrame(float seconds = 2)
    {
        World.Frame(1, seconds);
        RecordStore.SaveChanged(isLast: false);
    }

    public void Dispose()
    {
        RecordStore.SaveChanged(isLast: true);
        SignIn(Nobody);
        World.Dispose();
    }
}
