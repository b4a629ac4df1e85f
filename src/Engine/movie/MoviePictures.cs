namespace Engine;

/// <summary>Decodes a movie's pictures a little ahead on other threads, so that none holds up a frame.</summary>
internal sealed class MoviePictures(MovieFile movie, Texture screen)
{
    private const int Ahead = 6;

    private readonly Decoding?[] _decodings = new Decoding?[Ahead];
    private int _shown = -1, _next;

    /// <summary>Shows the picture that is due, or the last one before it that is ready.</summary>
    public void Show(int due)
    {
        Decoding? ready = null;
        foreach (var decoding in _decodings)
        {
            if (decoding is { Work.IsCompleted: true } && decoding.Index <= due && decoding.Index > (ready?.Index ?? _shown))
                ready = decoding;
        }

        if (ready is not null)
        {
            _shown = ready.Index;
            if (ready.Work.GetAwaiter().GetResult())
                screen.SetPixels(0, 0, screen.Width, screen.Height, ready.Pixels);
        }

        DecodeAhead(due);
    }

    private void DecodeAhead(int due)
    {
        _next = Math.Max(_next, due);
        for (var i = 0; i < Ahead && _next < movie.PictureCount; i++)
        {
            var last = _decodings[i];
            if (last is not null && (!last.Work.IsCompleted || last.Index > _shown))
                continue;

            var (index, pixels) = (_next++, last?.Pixels ?? new byte[screen.Width * screen.Height * 4]);
            var work = Task.Run(() => Texture.Decode(movie.PictureAt(index), screen.Width, screen.Height, pixels));
            _decodings[i] = new Decoding(index, pixels, work);
        }
    }

    private sealed record Decoding(int Index, byte[] Pixels, Task<bool> Work);
}
