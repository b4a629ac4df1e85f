namespace Game.Tests;

public sealed class KilledSaveTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>Each frame saves a thousand values, all of them the number of the frame.</summary>
    [HostFact]
    public void A_killed_game_leaves_the_old_file_or_the_new_one()
    {
        const string save = """
            UserPrefsData.Instance:ReadUserPrefsData() -- saves first, without the pause between two savings
            local n = UserPrefsData.GetInt('0') + 1
            first = first or n
            for i = 0, 999 do UserPrefsData.SetInt(tostring(i), n) end
            if n == first + 10 then print('saving') end
            """;
        var last = 0;
        for (var run = 0; run < 10; run++)
        {
            using (var game = new HostProcess(_folder, _folder, save))
            {
                game.WaitFor("saving");
                Thread.SpinWait(run * 100_000); // another moment each time
                game.Kill();
            }

            var values = ReadStored();
            Assert.Equal(1000, values.Count);
            var frame = Assert.Single(values.Distinct());
            Assert.InRange(frame, last + 1, int.MaxValue);
            last = frame;
        }
    }

    private List<int> ReadStored()
    {
        using var file = new BinaryReader(File.OpenRead(Path.Combine(_folder, "live", "User.data")));
        file.ReadInt32();
        var values = new List<int>();
        for (var left = file.ReadInt32(); left > 0; left--)
        {
            file.ReadInt32();
            file.ReadString(); // the key: its length in a byte, too
            values.Add(file.ReadInt32());
        }

        Assert.Equal(24, file.BaseStream.Length - file.BaseStream.Position); // three empty sections
        return values;
    }
}
