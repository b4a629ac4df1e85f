using System.Buffers.Binary;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Meridel.Server;

/// <summary>
/// The folder that is served as "/replays/": the last battles from each human's side, a list of them for all to watch,
/// and what players have shared. Its files are touched by <see cref="Disk"/> alone.
/// </summary>
internal sealed class ReplayShelf
{
    /// <summary>
    /// A replay fights its battle again, so games offer and play only those of this version. It goes up when the same cards
    /// lead to another fight than in the last published game, be it through code, tables, units or stages: once for all
    /// such changes together.
    /// </summary>
    public const ushort MainVersion = 3;

    public const ushort SubVersion = 0;

    private const string ListFile = "filelist_1.assets", OwnFolder = "SportCombat", SharedFolder = "CombatShared";
    private const string LineEnd = "\r\n";
    private const int MostBattles = 20, MostShared = 100;
    private const int MostWaiting = 250, MostWaitingToShare = 16; // pieces of work for the disk
    private const int LargestDictionary = 1 << 22; // bytes; the game packs with it

    private readonly ServerLog _log;
    private readonly List<string> _lines = []; // oldest first; each is the name of a file

    public ReplayShelf(PracticeServer server)
    {
        _log = server.Log;
        Disk = new DiskWork(server);
        Folder = Path.Combine(server.Options.Data, "replays");
        var list = Path.Combine(Folder, ListFile);
        if (File.Exists(list))
            _lines.AddRange(File.ReadAllText(list).Split(LineEnd).Where(IsOurs));
        else
            Disk.Add(ListFile, WriteList);

        Disk.Add("leftovers", DeleteLeftovers);
        Disk.Finish();
        NewestBattle = _lines.Select(BattleOf).DefaultIfEmpty().Max();
    }

    public string Folder { get; }
    public DiskWork Disk { get; }

    /// <summary>The highest number that an earlier run has given.</summary>
    public long NewestBattle { get; }

    /// <summary>The replays of one battle. The list names the first.</summary>
    public void Keep(List<Replay> sides)
    {
        if (Disk.Waiting < MostWaiting)
            Disk.Add($"replay {sides[0].Key}", () => Write(sides));
        else
            _log.Add("disk", $"replay {sides[0].Key} not stored: too many are waiting", 0);
    }

    /// <param name="done">Gets the code under which others find it; null when it is no replay, or cannot be stored.</param>
    public void Share(byte[] packed, Action<string?> done)
    {
        string? code = null;
        if (Disk.Waiting < MostWaitingToShare)
            Disk.Add("shared replay", () => code = WriteShared(packed), _ => done(code));
        else
            done(null);
    }

    private void Write(List<Replay> sides)
    {
        var line = LineOf(sides[0]);
        foreach (var side in sides)
        {
            var packed = side.Pack();
            AtomicFile.Write(OwnPath(side.Key), packed);
            if (side == sides[0])
                AtomicFile.Write(Path.Combine(Folder, line), packed);
        }

        _lines.Add(line);
        var old = _lines[..Math.Max(_lines.Count - MostBattles, 0)];
        _lines.RemoveRange(0, old.Count);
        WriteList();
        foreach (var file in old.SelectMany(FilesOf))
            File.Delete(file);
    }

    private void WriteList() =>
        AtomicFile.Write(Path.Combine(Folder, ListFile), Encoding.UTF8.GetBytes(string.Concat(_lines.Select(line => line + LineEnd))));

    // A server that was killed leaves replays that it could not list any more, and parts of files.
    private void DeleteLeftovers()
    {
        var listed = _lines.SelectMany(FilesOf).Select(Path.GetFileName).ToHashSet();
        string[] found = [.. FilesIn("", "*.rec*"), .. FilesIn(OwnFolder, "*.rec*"), .. FilesIn(SharedFolder, "*.part")];
        foreach (var file in found.Where(file => !listed.Contains(Path.GetFileName(file))))
            File.Delete(file);
    }

    private string[] FilesIn(string name, string pattern)
    {
        var folder = Path.Combine(Folder, name);
        return Directory.Exists(folder) ? Directory.GetFiles(folder, pattern) : [];
    }

    // The one for all, and those of the players.
    private string[] FilesOf(string line) =>
    [
        Path.Combine(Folder, line),
        OwnPath(Replay.KeyOf(BattleOf(line), 0)),
        OwnPath(Replay.KeyOf(BattleOf(line), 1)),
    ];

    private string WriteShared(byte[] packed)
    {
        // The decoder takes as much memory as the file asks for.
        Check.That(packed.Length > 5, "it is not packed");
        Check.That(BinaryPrimitives.ReadUInt32LittleEndian(packed.AsSpan(1)) <= LargestDictionary, "its dictionary is too large");
        ReplayFile.Unpack(new MemoryStream(packed), ReplayFile.Largest);

        var folder = Directory.CreateDirectory(Path.Combine(Folder, SharedFolder));
        foreach (var old in folder.GetFiles().OrderByDescending(file => file.LastWriteTimeUtc).Skip(MostShared - 1))
            old.Delete();

        while (true)
        {
            var code = RandomNumberGenerator.GetString("0123456789", 8);
            var path = Path.Combine(folder.FullName, code + ReplayFile.Extension);
            if (File.Exists(path))
                continue;

            AtomicFile.Write(path, packed);
            return code;
        }
    }

    private string OwnPath(string key) => Path.Combine(Folder, OwnFolder, key + ReplayFile.Extension);

    // "196608_1798290000_2_1_0_1798289820000-0_Player1_.rec"
    private static string LineOf(Replay replay)
    {
        var (time, stage, outcome, names) = replay.Header;
        var plainNames = string.Join('_', names.Select(name => string.Concat(name.Where(char.IsLetterOrDigit))));
        return $"{MainVersion << 16 | SubVersion}_{time}_{stage}_{(int)outcome}_0_{replay.Key}_{plainNames}{ReplayFile.Extension}";
    }

    private bool IsOurs(string line) => BattleOf(line) > 0 && SafePath.TryResolve(Folder, line, out _);

    // 0 for a line of another form.
    private static long BattleOf(string line) =>
        line.Split('_') is [_, _, _, _, _, var key, _, _]
        && long.TryParse(key.Split('-')[0], CultureInfo.InvariantCulture, out var battle)
            ? battle
            : 0;
}
