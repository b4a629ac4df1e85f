namespace Engine.Desktop.Tests;

public sealed class SoundDeviceTests
{
    [Fact]
    public void Blocks_are_asked_for_with_a_device_and_without_one()
    {
        var lines = new List<string>();
        Action<LogKind, string, string> note = (_, text, _) => lines.Add(text);
        EngineLog.Written += note;
        using var asked = new CountdownEvent(20);

        using (var device = new SoundDevice())
        {
            device.Start(block =>
            {
                Assert.Equal(2 * 480, block.Length);
                if (!asked.IsSet)
                    asked.Signal();
            });
            Assert.True(asked.Wait(TimeSpan.FromSeconds(20)));
        }

        EngineLog.Written -= note;
        Assert.True(lines.Count <= 1, string.Join('\n', lines)); // one when there is no device
    }
}
