/*
 * Checks how a player's preferences are held in memory, written to that player's file and read
 * back. xUnit builds a new object for each test case, so the constructor signs in Ada through a
 * new Players helper and Dispose puts the static state back. A test changes values through the
 * static setters, lets a frame end or signs in somebody else, and then compares the bytes or reads
 * the values again. UserPrefsData itself is shared by the tests, which is why the order of
 * sign-in, read, change and end of frame matters.
 */
namespace Game.Tests;

public sealed class UserPrefsDataTests : IDisposable
{
    private const string File = "User.data";
    private const int Ada = 1234, Ben = 99;

    /// <summary>
    /// A section opens with its length as a little-endian 32-bit number, here 4, followed by a
    /// count of entries, here 0.
    /// </summary>
    private const string Empty = "04000000" + "00000000";
    /// <summary>
    /// The length 0x16 is 22 bytes: 1 for the key length, 17 (0x11) for the key and 4 for the
    /// value.
    /// </summary>
    private const string LevelIsOne = "16000000" + "11" + "47616D6553686F77556E69744C6576656C" + "01000000";
    private const string MusicIsHalf = "14000000" + "0F" + "47616D65566F6C756D654D75736963" + "0000003F";

    private readonly Players _players = new();

    // The store lasts as long as the process: each test begins with a player who has no file yet.
    public UserPrefsDataTests() => SignIn(Ada);

    public void Dispose()
    {
        // Wait is static, so a replacement made by one test would otherwise stay in force for the
        // next ones.
        StoredFile.Wait = Thread.Sleep;
        _players.Dispose();
    }

    /// <summary>
    /// Does both steps of a sign-in. One test calls _players.SignIn alone, to make a change before
    /// the player's values have been read.
    /// </summary>
    private void SignIn(int player)
    {
        _players.SignIn(player);
        UserPrefsData.Instance.ReadUserPrefsData();
    }

    [Fact]
    public void Values_have_their_stored_form()
    {
        // A bool is stored as the int 1. The null text leaves no entry, so the last two of the
        // four sections stay empty.
        UserPrefsData.SetBool("GameShowUnitLevel", true);
        UserPrefsData.SetFloat("GameVolumeMusic", 0.5f);
        UserPrefsData.SetString("none", null);
        _players.EndFrame();

        Assert.Equal(
            "04000000" + "01000000" + LevelIsOne + "04000000" + "01000000" + MusicIsHalf + Empty + Empty,
            _players.Bytes(Ada, File));
    }

    [Fact]
    public void Every_type_comes_back_from_the_file()
    {
        // The same key is used for four types, so a store that shared one slot per key would lose
        // three of the values.
        UserPrefsData.SetInt("k", -5);
        UserPrefsData.SetFloat("k", 2.5f);
        UserPrefsData.SetString("k", "größer");
        UserPrefsData.SetLong("k", long.MinValue);

        // No frame has ended yet, so the switch itself must not lose what Ada changed.
        SignIn(Ben);
        Assert.False(UserPrefsData.HasKey("k"));
        SignIn(Ada);

        Assert.Equal((-5, 2.5f, "größer", long.MinValue),
            (UserPrefsData.GetInt("k"), UserPrefsData.GetFloat("k"), UserPrefsData.GetString("k"), UserPrefsData.GetLong("k")));
        UserPrefsData.DeleteKey("k");
        Assert.False(UserPrefsData.HasKey("k"));
    }

    [Fact]
    public void The_file_is_written_at_most_once_a_second_and_only_for_changes()
    {
        UserPrefsData.SetInt("k", 5);
        _players.EndFrame();
        var first = _players.Bytes(Ada, File);
        UserPrefsData.SetInt("k", 6);
        // One step is far less than a second, so the change has to wait and the bytes stay as they
        // were.
        _players.EndFrame(seconds: Clock.StepLength);
        Assert.Equal(first, _players.Bytes(Ada, File));

        _players.EndFrame();
        Assert.NotEqual(first, _players.Bytes(Ada, File));

        // With the file gone, any write would show. Setting 6 over 6 is no change, so none may
        // come.
        System.IO.File.Delete(_players.File(Ada, File));
        UserPrefsData.SetInt("k", 6);
        _players.EndFrame();
        Assert.False(System.IO.File.Exists(_players.File(Ada, File)));
    }

    [Fact]
    public void A_change_right_after_sign_in_keeps_what_the_player_had()
    {
        UserPrefsData.SetInt("old", 1);
        SignIn(Ben);
        UserPrefsData.SetInt("of Ben", 2);
        _players.EndFrame();

        // Ben's values are still loaded here because nothing reads Ada's file first. The next
        // change must go to Ada, join her old value and leave Ben's alone.
        _players.SignIn(Ada);
        UserPrefsData.SetInt("new", 3);
        _players.EndFrame();
        SignIn(Ada);

        Assert.Equal((1, 3, false), (UserPrefsData.GetInt("old"), UserPrefsData.GetInt("new"), UserPrefsData.HasKey("of Ben")));
        SignIn(Ben);
        Assert.Equal((false, 2), (UserPrefsData.HasKey("new"), UserPrefsData.GetInt("of Ben")));
    }

    [Fact]
    public void A_save_that_fails_is_tried_again()
    {
        UserPrefsData.SetInt("k", 1);
        _players.EndFrame();
        // A directory at the path of the .part file makes the save fail without touching the file
        // already saved.
        var inTheWay = Directory.CreateDirectory(_players.File(Ada, File + ".part"));

        UserPrefsData.SetInt("k", 2);
        _players.EndFrame();
        _players.World.ExpectError(File + ".part");
        _players.World.ExpectError("Save UserData User.data Is Failed!");
        _players.EndFrame();

        inTheWay.Delete();
        // The retry comes by itself within these six seconds; no new change is needed to start it.
        _players.EndFrame(seconds: 6);
        // Going to Ben and back makes the value come from what was kept for Ada, not from what is
        // current.
        SignIn(Ben);
        SignIn(Ada);
        Assert.Equal(2, UserPrefsData.GetInt("k"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Changes_that_could_not_be_saved_outlast_another_player(bool comesBackEarly)
    {
        var inTheWay = Directory.CreateDirectory(_players.File(Ada, File + ".part"));
        UserPrefsData.SetInt("GameShowUnitLevel", 1);
        // The switch tries to save Ada's change and fails, so the change has to be remembered
        // apart from Ben's values.
        SignIn(Ben);
        _players.World.ExpectError(File + ".part");
        _players.World.ExpectError("Save UserData User.data Is Failed!");
        if (comesBackEarly)
            SignIn(Ada);

        Assert.Equal(comesBackEarly, UserPrefsData.HasKey("GameShowUnitLevel"));
        inTheWay.Delete();
        // Ada's bytes must arrive even in the case where Ben is still signed in.
        _players.EndFrame(seconds: 6);

        Assert.Equal("04000000" + "01000000" + LevelIsOne + Empty + Empty + Empty, _players.Bytes(Ada, File));
    }

    [Fact]
    public void A_file_that_cannot_be_opened_is_kept_and_so_is_the_one_kept_before()
    {
        UserPrefsData.SetInt("old", 1);
        _players.EndFrame();
        var old = _players.Bytes(Ada, File);
        // The name .bad is already taken, so the copy of the unreadable file has to move on to
        // .bad2.
        System.IO.File.WriteAllBytes(_players.File(Ada, File + ".bad"), [0xAB]);

        // Takes the real pauses out of the wait for the locked file.
        StoredFile.Wait = _ => { };
        using (System.IO.File.Open(_players.File(Ada, File), FileMode.Open, FileAccess.Read, FileShare.None))
            Assert.False(UserPrefsData.Instance.ReadUserPrefsData());

        _players.World.ExpectError("1234/User.data cannot be opened");
        // Two saves follow, but the old file is put aside once; a second copy would appear as
        // .bad3.
        for (var value = 1; value <= 2; value++)
        {
            UserPrefsData.SetInt("new", value);
            _players.EndFrame();
        }

        Assert.Equal(("AB", old), (_players.Bytes(Ada, File + ".bad"), _players.Bytes(Ada, File + ".bad2")));
        Assert.False(System.IO.File.Exists(_players.File(Ada, File + ".bad3")));
    }

    [Fact]
    public void Of_a_damaged_file_the_readable_part_counts_and_a_copy_stays()
    {
        // The count promises three entries. The second repeats the key with its last 4 bytes (8
        // hex digits) replaced by 7, and the third breaks off inside its length.
        var damaged = Convert.FromHexString("04000000" + "03000000" + LevelIsOne + LevelIsOne[..^8] + "07000000" + "1600");
        Directory.CreateDirectory(Path.GetDirectoryName(_players.File(Ben, File))!);
        System.IO.File.WriteAllBytes(_players.File(Ben, File), damaged);

        SignIn(Ben);
        _players.World.ExpectError("UserPrefsData ReadUserPrefsData Exception:99/User.data is damaged");
        UserPrefsData.SetInt("new", 1);
        _players.EndFrame();

        Assert.Equal(7, UserPrefsData.GetInt("GameShowUnitLevel")); // the later of two
        Assert.Equal(damaged, System.IO.File.ReadAllBytes(_players.File(Ben, File + ".bad")));
    }

    [Fact]
    public void What_the_file_cannot_hold_is_refused()
    {
        // 256 letters of one byte each are one byte over the limit of 255.
        UserPrefsData.SetInt(new string('k', 256), 1);
        _players.World.ExpectError("A key is not stored, it is longer than 255 bytes");
        // In UTF-8 this letter takes two bytes, so 128 of them make 256 bytes: bytes count, not
        // characters.
        UserPrefsData.SetString("k", new string('ä', 128));
        // Has to stand between the two expectations: the key's error is already taken out of the
        // list, and this one is still in it.
        Assert.DoesNotContain("ä", Assert.Single(_players.World.Errors)); // it may be a token
        _players.World.ExpectError("The text of k is not stored");

        Assert.False(UserPrefsData.HasKey("k"));
    }
}
