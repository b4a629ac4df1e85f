namespace Game.Tests;

public sealed class TsBinaryFileTests : IDisposable
{
    private readonly Players _players = new();
    private readonly TsBinaryFile _file = new();

    public void Dispose()
    {
        _file.CloseFile();
        _players.Dispose();
    }

    private static ByteBuffer Record(int length)
    {
        var record = ByteBuffer.CreateByteBuffer(length);
        for (var i = 0; i < length; i++)
            record.WriteByte((byte)i);

        return record;
    }

    [Fact]
    public void Records_follow_each_other_with_their_lengths()
    {
        _players.SignIn(7);
        Assert.True(_file.OpenFile(@"/Rec\a.rec", FileMode.Create, isGlobal: false));
        foreach (var length in (int[])[5, 0, 7])
            Assert.True(_file.WriteToFile(Record(length)));

        _file.CloseFile();

        Assert.Equal("05000000" + "0001020304" + "00000000" + "07000000" + "00010203040506", _players.Bytes(7, "Rec/a.rec"));
        Assert.True(_file.OpenFile("Rec/a.rec", FileMode.Open, isGlobal: false));
        var read = Record(3);
        Assert.Equal([(5, 5), (4, 0), (7, 7), (0, 7)], Enumerable.Range(0, 4).Select(_ => (_file.ReadFromFile(read), read.Length)));
    }

    [Fact]
    public void A_record_longer_than_the_reader_takes_is_not_written()
    {
        _file.OpenFile("long.rec", FileMode.Create, isGlobal: true);
        Assert.True(_file.WriteToFile(Record(102_400)));
        Assert.False(_file.WriteToFile(Record(102_401)));
        _players.World.ExpectError("a record of 102401 bytes not written");

        _file.OpenFile("long.rec", FileMode.Open, isGlobal: true);
        Assert.Equal(102_400, _file.ReadFromFile(Record(0)));
        Assert.Equal(0, _file.ReadFromFile(Record(0)));
    }

    [Fact]
    public void An_open_file_is_read_and_written()
    {
        File.WriteAllBytes(_players.File(Players.Nobody, "both.rec"), [1, 0, 0, 0, 42]);
        _file.OpenFile("both.rec", FileMode.Open, isGlobal: true);

        Assert.Equal(1, _file.ReadFromFile(Record(0)));
        Assert.True(_file.WriteToFile(Record(2)));
        _file.CloseFile();

        Assert.Equal("010000002A" + "020000000001", _players.Bytes(Players.Nobody, "both.rec"));
    }

    [Fact]
    public void A_record_that_a_crash_cut_off_is_the_end()
    {
        File.WriteAllBytes(_players.File(Players.Nobody, "cut.rec"), [1, 0, 0, 0, 42, 9, 0, 0, 0, 42]);
        _file.OpenFile("cut.rec", FileMode.Open, isGlobal: false);

        Assert.Equal(1, _file.ReadFromFile(Record(0)));
        Assert.Equal(0, _file.ReadFromFile(Record(0)));
    }

    [Theory]
    [InlineData("../other/User.data")]
    [InlineData("//etc/passwd")]
    [InlineData("")]
    [InlineData("/")]
    public void A_name_leads_to_nothing_outside_the_players_folder(string name)
    {
        _players.SignIn(7);
        Directory.CreateDirectory(_players.File(7, "Rec"));

        Assert.False(_file.OpenFile(name, FileMode.Create, isGlobal: false));
        Assert.False(_file.DeleteFile(name, isGlobal: false));
        Assert.False(_file.DeleteDir(isGlobal: false, name));

        for (var i = 0; i < 3; i++)
            _players.World.ExpectError("No player's file can have this name");

        Assert.True(_file.DeleteDir(isGlobal: false, "Rec"));
        Assert.False(_file.DeleteDir(isGlobal: false, "Rec"));
    }
}
