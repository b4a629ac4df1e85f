/*
 * Checks the stored form of a bundle, how damaged files are refused, and how long loaded assets
 * live. Files come from TestPackage, which writes them to a folder of its own beside a running
 * world. Format tests read or change the raw bytes and go through BundleReader or Bundle.Verify;
 * the others load through Bundle and let frames pass until a request is done. Logged errors must
 * be taken with ExpectError, or the world fails the test when it is disposed.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Engine.Tests;

public sealed class BundleTests : IDisposable
{
    private readonly TestPackage _package = new();

    public void Dispose() => _package.Dispose();

    [Fact]
    public void A_bundle_has_its_stored_form()
    {
        var file = _package.Write("a.bundle", ("a.txt", "Hi"), ("b.json", "{}"));

        var bytes = File.ReadAllBytes(file);
        // The body starts with the count of assets, 2, and the table's size, 0x29 = 41 bytes (20 +
        // 21). An entry holds name length, name, kind, offset and content length. Offsets count
        // from the start of the file: 32 of head + 8 + 41 of table = 81 = 0x51.
        var body =
            "02000000" + "29000000" +
            "0500" + "612E747874" + "00" + "5100000000000000" + "02000000" +
            "0600" + "622E6A736F6E" + "01" + "5300000000000000" + "02000000" +
            "4869" + "7B7D";
        // The length in the head is that of the whole file: 81 + 4 bytes of content = 85 = 0x55.
        Assert.Equal("424E444C" + "0100" + "0000" + "5500000000000000", Convert.ToHexString(bytes, 0, 16));
        // The hash is the first half of a SHA-256 over all that follows the 32 bytes of head.
        Assert.Equal(SHA256.HashData(Convert.FromHexString(body))[..16], bytes[16..32]);
        Assert.Equal(body, Convert.ToHexString(bytes, 32, bytes.Length - 32));
    }

    [Theory]
    [InlineData("sub/Lamp.txt")]
    [InlineData("sub/lamp")]
    [InlineData("LAMP.TXT")]
    [InlineData("lamp")]
    public void An_asset_is_found_by_path_file_name_or_stem(string name)
    {
        // The other file in the same folder comes first, so a search that took the first asset
        // there would give "no".
        var bundle = _package.Open(("sub/other.txt", "no"), ("sub/lamp.txt", "yes"));

        Assert.Equal("yes", ((RawAsset)bundle.Load(name, typeof(RawAsset))!).Text);
    }

    [Fact]
    public void A_missing_file_and_a_missing_asset_give_null_and_one_line_each()
    {
        // That there is just one line each is checked at the end: Dispose fails on an error line
        // that was not taken.
        Assert.Null(Bundle.Open("nowhere.bundle"));
        _package.World.ExpectError("nowhere.bundle");

        Assert.Null(_package.Open(("a.txt", "")).Load("b", typeof(RawAsset)));
        _package.World.ExpectError("has no asset \"b\"");
    }

    [Fact]
    public void Every_cut_off_file_is_refused()
    {
        var whole = File.ReadAllBytes(_package.Write("a.bundle", ("a.txt", "Some text"), ("b.txt", "More")));
        // Written only to get a path; each pass replaces its content.
        var file = _package.Write("cut.bundle", ("a.txt", ""));
        for (var length = 0; length < whole.Length; length++)
        {
            File.WriteAllBytes(file, whole[..length]);
            // Length 0 and cuts inside the head count too. The refused reader must also let go of
            // the file, as the next pass writes to it again.
            Assert.Throws<InvalidDataException>(() => new BundleReader(file));
        }
    }

    // A forger can also set the right hash, so the numbers themselves are held against the file.
    [Theory]
    [InlineData(32, int.MaxValue, "assets in a table")]
    [InlineData(32, -1, "assets in a table")]
    [InlineData(36, int.MaxValue, "table of")]
    [InlineData(36, -1, "table of")]
    [InlineData(40, 0xffff, "cut off")]
    [InlineData(47, 9, "unknown kind")]
    [InlineData(48, int.MaxValue, "outside the file")]
    [InlineData(48, 0, "outside the file")]
    [InlineData(56, int.MaxValue, "outside the file")]
    [InlineData(56, -1, "outside the file")]
    public void False_numbers_are_refused_before_anything_is_allocated(int at, int value, string fault)
    {
        var file = _package.Write("forged.bundle", ("a.txt", "Some text"));
        var bytes = File.ReadAllBytes(file);
        // Places for the five-letter name "a.txt": 32 count, 36 table size, 40 name length (two
        // bytes), 47 kind (one byte), 48 offset, 56 content length. Of the eight-byte offset only
        // the lower half is changed, and 0 is refused since it points into the head.
        if (at is 40)
            BinaryPrimitives.WriteUInt16LittleEndian(bytes.AsSpan(at), (ushort)value);
        else if (at is 47)
            bytes[at] = (byte)value;
        else
            BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at), value);

        SHA256.HashData(bytes.AsSpan(32)).AsSpan(0, 16).CopyTo(bytes.AsSpan(16));
        File.WriteAllBytes(file, bytes);

        var before = GC.GetAllocatedBytesForCurrentThread();
        var refusal = Assert.Throws<InvalidDataException>(() => new BundleReader(file));
        Assert.Contains(fault, refusal.Message);
        // The limit is 1 MiB, exception included; a buffer sized by int.MaxValue would go far
        // beyond it.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
    }

    [Fact]
    public void A_changed_byte_is_found()
    {
        var file = _package.Write("a.bundle", ("a.txt", "Some text"));
        Assert.True(Bundle.Verify(file));

        var bytes = File.ReadAllBytes(file);
        // One bit of the last content byte changes and the length stays, so only the hash can
        // tell.
        bytes[^1] ^= 1;
        File.WriteAllBytes(file, bytes);

        Assert.False(Bundle.Verify(file));
        Assert.Null(Bundle.Open(file));
        _package.World.ExpectError("its hash differs");
        Assert.True(Bundle.TryReadHash(file, out _, out var length)); // reads the head alone
        Assert.Equal(bytes.Length, length);
    }

    [Fact]
    public void An_asset_in_use_outlives_its_bundle_and_is_handed_out_again()
    {
        var file = _package.Write("a.bundle", ("a.txt", "Some text"));
        var first = Bundle.Open(file)!;
        var asset = first.Load("a", typeof(RawAsset));
        first.Close();

        Assert.True(asset.Exists());
        // Opening the same path again must find the living asset instead of reading a second copy.
        var second = Bundle.Open(file)!;
        Assert.Same(asset, second.Load("a", typeof(RawAsset)));

        asset!.DestroyNow();
        // A destroyed asset is not handed out again; the open bundle makes a new one.
        Assert.NotSame(asset, second.Load("a", typeof(RawAsset)));
    }

    [Fact]
    public void Only_what_is_open_or_in_use_stays_in_memory()
    {
        var bundle = _package.Open(("a.txt", "Some text"));
        var asset = LoadWeakly(bundle);

        // The test holds the asset only weakly here, so it is the open bundle that keeps it alive.
        _package.RunUntil(Assets.ReleaseUnused());
        Assert.True(IsAlive(asset));

        bundle.Close();
        _package.RunUntil(Assets.ReleaseUnused());
        Assert.False(IsAlive(asset));
    }

    [Fact]
    public void A_later_request_ends_in_a_later_frame()
    {
        var file = _package.Write("a.bundle", ("a.txt", "Some text"));
        var opening = Bundle.OpenLater(file);
        // Even a small file is not ready within the call itself; frames have to run first.
        Assert.False(opening.IsDone);
        _package.RunUntil(opening);

        var loading = opening.Result!.LoadLater("a", typeof(RawAsset));
        Assert.False(loading.IsDone);
        _package.RunUntil(loading);
        Assert.Equal("Some text", ((RawAsset)loading.Result!).Text);
    }

    [Fact]
    public void A_request_whose_bundle_was_closed_ends_with_null()
    {
        var bundle = _package.Open(("a.txt", "Some text"));
        var loading = bundle.LoadLater("a", typeof(RawAsset));
        // Closed before a frame has run, while the request is still waiting. It must still become
        // done, or RunUntil would wait in vain.
        bundle.Close();
        _package.RunUntil(loading);

        Assert.Null(loading.Result);
    }

    // Methods of their own, so that no local variable keeps the asset.
    private static WeakReference<EngineObject> LoadWeakly(Bundle bundle) => new(bundle.Load("a", typeof(RawAsset))!);

    private static bool IsAlive(WeakReference<EngineObject> asset) => asset.TryGetTarget(out _);
}
