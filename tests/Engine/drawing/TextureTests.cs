/*
 * Checks pictures in memory and on the graphics card: encoding to PNG and back, the refusal of
 * damaged data, pixels read after an upload, and the freeing of graphics memory. The PNG tests
 * need no drawing. Tests that read a Handle or borrow a target make a TestDrawing first and then
 * ask its Gpu which handles are still live.
 */
namespace Engine.Tests;

public class TextureTests
{
    [Fact]
    public void Picture_file_begins_at_the_top_and_a_texture_at_the_bottom()
    {
        var drawn = new Texture(2, 3);
        drawn.Set(0, 0, new(1, 0, 0));
        drawn.Set(1, 2, new(0, 0, 1, 0.5f));
        var png = drawn.EncodePng();

        using var file = SkiaSharp.SKBitmap.Decode(png);
        // Row 0 of the texture is its bottom one, so in a picture three rows high it is found in
        // row 3 - 1 - 0 = 2.
        Assert.Equal(255, file.GetPixel(0, 2).Red);
        var read = Texture.Decode(png)!;
        Assert.Equal((2, 3), (read.Width, read.Height));
        Assert.Equal(new(1, 0, 0), read.Get(0, 0));
        Assert.Equal(0.5f, read.Get(1, 2).A, 0.01f);
    }

    [Fact]
    public void Damaged_picture_is_refused()
    {
        var png = new Texture(64, 64).EncodePng();

        Assert.Null(Texture.Decode(png.AsSpan(0, png.Length / 2)));
        Assert.Null(Texture.Decode("no picture"u8));
        Assert.Null(Texture.Decode([]));
    }

    // The card has the pixels after the first use; asked again, they come from the file.
    [Fact]
    public void Decoded_picture_can_be_read_and_changed_after_it_was_shown()
    {
        using var drawing = new TestDrawing();
        var source = new Texture(1, 2);
        source.Set(0, 1, new(0, 1, 0));
        var picture = Texture.Decode(source.EncodePng())!;
        Assert.NotEqual(0, picture.Handle);

        // The change comes before any read, so Set itself has to bring the old pixels back first;
        // otherwise the green one at (0, 1) would be lost.
        picture.Set(0, 0, new(0, 0, 1));

        Assert.Equal(new(0, 1, 0), picture.Get(0, 1));
        Assert.Equal(new(0, 0, 1), picture.Get(0, 0));
    }

    [Fact]
    public void Graphics_memory_goes_with_its_owner()
    {
        using var drawing = new TestDrawing();
        var kept = new Texture(1, 1);
        var (gone, lost) = (Use(new Texture(1, 1)), UseAndForget());
        Use(kept);

        kept.Name = "Kept";
        GC.Collect();
        // The frame must come after the finalizers, because the lost texture's handle is looked up
        // only once both have run.
        GC.WaitForPendingFinalizers();
        drawing.Frame();

        Assert.False(drawing.Gpu.IsLive(lost));
        Assert.True(drawing.Gpu.IsLive(kept.Handle));
        var handle = kept.Handle;
        kept.DestroyNow();
        Assert.False(drawing.Gpu.IsLive(handle));
        Assert.Equal(0, kept.Handle);
    }

    [Fact]
    public void Borrowed_target_is_used_again_while_somebody_wants_one_and_freed_after_that()
    {
        using var drawing = new TestDrawing();
        var first = RenderTarget.Borrow(64, 32, 24)!;
        var second = RenderTarget.Borrow(64, 32, 24)!;
        Assert.NotSame(first, second);

        first.GiveBack();
        // The size fits but the third argument differs, so the target given back stays idle until
        // a request equals it in all three.
        Assert.NotSame(first, RenderTarget.Borrow(64, 32, 0));
        Assert.Same(first, RenderTarget.Borrow(64, 32, 24));

        first.GiveBack();
        var handle = first.Handle;
        drawing.Frame(100);
        Assert.False(drawing.Gpu.IsLive(handle));
        Assert.True(second.IsMade);
    }

    private static int Use(Texture texture) => texture.Handle;

    /// <summary>
    /// Inlined, the texture might stay reachable from the caller during the collection, and its
    /// memory would not be freed.
    /// </summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    private static int UseAndForget() => new Texture(1, 1).Handle;
}
