/*
 * Checks that settings survive restarts, damaged files, a lost key and files held by other
 * programs. Each test works in a temporary folder of its own, where Restart leaves the data folder
 * and enters it again, so that values are written out and read back. Note collects logged errors
 * in _errors. A test that expects one must remove it with TakeError, as Dispose fails on what is
 * left.
 */
using System.Text;

namespace Engine.Tests;

/// <summary>The settings across a restart: a folder that is left and entered again is read anew.</summary>
public sealed class SettingsTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly List<string> _errors = [];

    public SettingsTests()
    {
        // Listens before the folder is entered, so that errors on opening it are noted as well.
        EngineLog.Written += Note;
        App.UseDataFolder(Data);
    }

    private string Data => Path.Combine(_folder, "data");

    private string SettingsPath => Path.Combine(Data, "settings.json");

    public void Dispose()
    {
        // This hook is static, and a test may have replaced it.
        StoredFile.Wait = Thread.Sleep;
        // Leaves the data folder while Note still listens, so an error on leaving counts too. The
        // check of _errors comes last, because a failure there would skip the rest of the
        // clean-up.
        App.UseDataFolder(Path.Combine(_folder, "elsewhere"));
        EngineLog.Written -= Note;
        Directory.Delete(_folder, recursive: true);
        Assert.Empty(_errors);
    }

    [Fact]
    public void Values_of_all_kinds_outlive_a_restart()
    {
        Settings.Set("LanguageType", 11);
        Settings.Set("Scale", 1f);
        // JSON has no number for NaN, so this value needs a form of its own in the file.
        Settings.Set("Odd", float.NaN);
        Settings.Set("LoginUserName", "Zoë \"1\"\n");
        Settings.Set("Gone", 1);
        Settings.Delete("Gone");

        Restart();

        Assert.Equal(11, Settings.Get("LanguageType", 0));
        Assert.Equal(1f, Settings.Get("Scale", 0f));
        Assert.Equal(float.NaN, Settings.Get("Odd", 0f));
        Assert.Equal("Zoë \"1\"\n", Settings.Get("LoginUserName", ""));
        Assert.False(Settings.Has("Gone"));
        // A value of another kind counts as absent: the given default comes back.
        Assert.Equal(5, Settings.Get("LoginUserName", 5)); // a text is no number
    }

    [Fact]
    public void Files_are_for_their_owner_only()
    {
        Settings.Protect("LoginToken");
        Settings.Set("LoginToken", "secret");
        Settings.Save();

        // Windows has no Unix file modes to compare.
        if (OperatingSystem.IsWindows())
            return;

        foreach (var file in Directory.GetFiles(Data))
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
    }

    [Fact]
    public void Protected_values_are_not_readable_on_disk()
    {
        Settings.Set("LoginToken", "my-secret-token");
        Settings.Set("Other", "plain");
        // Comes after Set on purpose: protection must also cover a value that is already there.
        Settings.Protect("LoginToken");
        Restart();

        Assert.DoesNotContain("my-secret-token", File.ReadAllText(SettingsPath));
        Assert.Contains("plain", File.ReadAllText(SettingsPath));
        Assert.Equal("my-secret-token", Settings.Get("LoginToken", ""));

        // It stays protected without a new call, as the file says.
        Settings.Set("LoginToken", "my-second-token");
        Restart();
        Assert.DoesNotContain("my-second-token", File.ReadAllText(SettingsPath));
        Assert.Equal("my-second-token", Settings.Get("LoginToken", ""));
    }

    [Fact]
    public void A_protected_value_without_its_key_is_lost_alone()
    {
        Settings.Protect("LoginToken");
        Settings.Set("LoginToken", "secret");
        Settings.Set("Other", 3);
        // Without the key file the stored value can't be read back. It falls to its default with
        // an error that names it, while the unprotected one stays.
        Restart(between: () => File.Delete(Path.Combine(Data, "settings.key")));

        Assert.Equal("", Settings.Get("LoginToken", ""));
        Assert.Equal(3, Settings.Get("Other", 0));
        TakeError("LoginToken");
    }

    [Fact]
    public void A_crash_while_saving_leaves_the_old_values()
    {
        Settings.Set("startMovie", 1);
        // Imitates a save that broke off: the half-written text is in the .part file and
        // settings.json is whole. Reading ignores the former, and the next save leaves none
        // behind.
        Restart(between: () => File.WriteAllText(SettingsPath + ".part", "{ \"integers\": { \"startM"));

        Assert.Equal(1, Settings.Get("startMovie", 0));

        Settings.Set("startMovie", 2);
        Restart();
        Assert.Equal(2, Settings.Get("startMovie", 0));
        Assert.False(File.Exists(SettingsPath + ".part"));
    }

    [Theory]
    [InlineData("{ \"integers\": { \"startM")]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("{ \"integers\": null }")]
    public void An_unreadable_file_is_kept_aside(string content)
    {
        Settings.Set("startMovie", 1);
        // Two of the contents are valid JSON yet hold no usable settings; they are treated like
        // broken text.
        Restart(between: () => File.WriteAllText(SettingsPath, content));

        Assert.Equal(0, Settings.Get("startMovie", 0));
        TakeError("settings.json");
        Assert.Equal(content, File.ReadAllText(SettingsPath)); // reading changes nothing: the disk may be read-only

        Settings.Set("startMovie", 2);
        Settings.Save();
        // The old text is put aside only when a save is about to replace it.
        Assert.Equal(content, File.ReadAllText(SettingsPath + ".bad"));
    }

    /// <summary>What is lost is told, and can be read up in the old file.</summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("\"LanguageType\": 11", "\"UseLog\": true, \"LanguageType\": 11, // the console", "UseLog")]
    [InlineData("{\n  \"integers\"", "{ \"UseLog\": 1,\n  \"integers\"", "UseLog")]
    [InlineData("{\n  \"integers\"", "{ \"integer\": { \"UseLog\": 1 },\n  \"integers\"", "integer")]
    [InlineData("\"LanguageType\": 11\n  }", "\"LanguageType\": 11", "damaged")] // a bracket and a comma are missing
    [InlineData("\"LanguageType\": 11", "\"Log: \"C:\\Users\" \"LanguageType\": 11", "damaged")]
    [InlineData("\n}", "", "damaged")]
    [InlineData("\"texts\": {", "// \"LanguageType\": 2\n\"LanguageType\": 0,5, \"texts\":", "damaged")]
    [InlineData("\"LanguageType\": 11", "\"LanguageType\": 11, \"\\uD800\": 1", "damaged")] // half a character
    [InlineData("\"integers\"", "\"integer\"", "integer")]
    [InlineData("\"floats\"", "\"flots\"", "flots")]
    [InlineData("\"protected\"", "\"protcted\"", "protcted")]
    [InlineData("  \"protected\": {\n", "", "damaged")]
    public void A_slip_of_whoever_edits_the_file_costs_no_other_setting(string correct, string edited, string? error = null)
    {
        Settings.Protect("LoginToken");
        Settings.Set("LoginToken", "secret");
        Settings.Set("LoginUserName", "guest \"1\"");
        Settings.Set("LanguageType", 11);
        Settings.Set("Scale", 1f);
        Restart(between: () =>
        {
            // The passages to be replaced are written with \n, so line ends are made the same on
            // all systems.
            var text = File.ReadAllText(SettingsPath).ReplaceLineEndings("\n");
            // If the passage weren't in the file, the replacement would change nothing and the
            // case would prove nothing.
            Assert.Contains(correct, text);
            // Replace throws on an empty search text, so the first case keeps the text and tests
            // only the other encoding, UTF-16.
            File.WriteAllText(SettingsPath, correct == "" ? text : text.Replace(correct, edited), Encoding.Unicode); // with a byte-order mark
        });

        Assert.Equal(
            ("secret", "guest \"1\"", 11, 1f),
            (Settings.Get("LoginToken", ""), Settings.Get("LoginUserName", ""), Settings.Get("LanguageType", 0), Settings.Get("Scale", 0f)));
        if (error is not null)
            TakeError(error);

        Settings.Set("Other", 1);
        Settings.Save();
        // A copy is kept only where something was lost; a comment or a changed encoding alone
        // makes none.
        Assert.Equal(error is not null, File.Exists(SettingsPath + ".bad"));
    }

    [Fact]
    public void An_unclosed_text_of_any_length_is_passed_over_at_once()
    {
        Settings.Set("LanguageType", 11);
        Restart(between: () =>
        {
            // A million characters with 500,000 escaped quotes and no closing one. A reader that
            // started afresh at each quote would go over the rest again and again.
            var unclosed = "\"Log\": \"" + string.Concat(Enumerable.Repeat("\\\"", 500_000)); // as long as its quotes are escaped
            // The line break ends the broken text, so the setting on the next line can be found
            // again.
            File.WriteAllText(SettingsPath, File.ReadAllText(SettingsPath).Replace("\"LanguageType\"", unclosed + "\n\"LanguageType\""));
        });

        Assert.Equal(11, Settings.Get("LanguageType", 0));
        TakeError("damaged");
    }

    [Theory]
    [InlineData("settings.json", true)]
    [InlineData("settings.json", false)]
    [InlineData("settings.key", true)]
    [InlineData("settings.key", false)]
    public void A_file_that_another_program_holds_is_waited_for_and_never_replaced(string file, bool isForAMoment)
    {
        Settings.Protect("LoginToken");
        Settings.Set("LoginToken", "secret");
        // Writes both files, so that they exist before one is held. They are read again only at
        // the next Get.
        Restart();
        // FileShare.None keeps others from opening the file until the holder is disposed.
        var holder = File.Open(Path.Combine(Data, file), FileMode.Open, FileAccess.Read, FileShare.None);
        var waits = 0;
        // Takes the place of sleeping, so the test loses no time. In the short case the third wait
        // frees the file, and the read after it succeeds.
        StoredFile.Wait = _ =>
        {
            if (++waits == 3 && isForAMoment)
                holder.Dispose();
        };

        if (!isForAMoment)
        {
            // A file that stays held must end in an exception that names it. Going on with empty
            // settings would let the next save overwrite the real ones.
            Assert.Contains(file, Assert.Throws<IOException>(() => Settings.Get("LoginToken", "")).Message);
            holder.Dispose(); // and he starts the game again
        }

        Assert.Equal("secret", Settings.Get("LoginToken", ""));
        Settings.Set("Other", 3);
        Restart();
        Assert.Equal(("secret", true), (Settings.Get("LoginToken", ""), Settings.Has("Other")));
        // A held file is not a damaged one, so nothing was put aside.
        Assert.Empty(Directory.GetFiles(Data, "*.bad"));
    }

    [Fact]
    public void The_network_can_be_forced()
    {
        // A stored value takes precedence over what the system reports; once it is deleted, the
        // system is asked again.
        Settings.Set("Network", 1);
        Assert.Equal(1, App.Network);

        // This machine reaches itself at least.
        Settings.Delete("Network");
        Assert.NotEqual(0, App.Network);
    }

    private void Restart(Action? between = null)
    {
        App.UseDataFolder(Path.Combine(_folder, "elsewhere"));
        // Runs while another folder is in use: the values are already on disk and not yet read
        // back, so files can be changed here.
        between?.Invoke();
        App.UseDataFolder(Data);
    }

    private void TakeError(string part)
    {
        // Demands exactly one error, so a second, unexpected one fails the test. Clearing the list
        // then satisfies the check in Dispose.
        Assert.Contains(part, Assert.Single(_errors));
        _errors.Clear();
    }

    private void Note(LogKind kind, string text, string stack)
    {
        // Kinds below Error are let pass, so warnings and notes don't fail a test.
        if (kind >= LogKind.Error)
            _errors.Add(text);
    }
}
