/*
 * Checks two parts of the voice platform through nodes of the running game: the folder for
 * recordings and the broadcast object. Each test adds the component, runs a frame so that it can
 * start, and destroys the node it used.
 */
namespace Game.Tests;

public sealed class VoiceTests : TestGame
{
    [Fact]
    public void Voice_files_have_a_folder()
    {
        var node = new Node("Voice");
        node.Add<IMClientManager>();
        Frame();

        Assert.True(Directory.Exists(Path.Combine(App.LiveFolder, "ChatAudio")));
        node.DestroyNow();
    }

    [Fact]
    public void There_is_one_object_for_broadcasts_and_no_scene_brings_its_own()
    {
        var node = new Node("Placed");
        node.Add<BroadcastEvent>();
        Frame();
        ExpectError("There is only one LiveBroadcast game object allowed!");
        Assert.False(node.Exists());

        var heard = new List<string>();
        var broadcast = BroadcastEvent.Instance;
        broadcast.OnBroadcastStarted = () => heard.Add("started");
        broadcast.OnBroadcastFinished = () => heard.Add("finished");
        // Three messages give two entries: "started" and "Started" together raise
        // OnBroadcastStarted once, and "Stopped" raises OnBroadcastFinished.
        foreach (var message in (string[])["started", "Started", "Stopped"])
            broadcast.OperateCallback(message);

        Assert.Equal(["started", "finished"], heard);
        broadcast.Node.DestroyNow();
    }
}
