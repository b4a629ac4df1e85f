namespace Engine;

/// <summary>The pictures of a movie on black, over everything, and its sound.</summary>
internal sealed class MovieScreen : Component, IEveryFrame, IWaitable
{
    private const int OverEverything = 10_000;

    private MovieFile _movie = null!;
    private MoviePictures _pictures = null!;
    private Texture _screen = null!;
    private float? _start;

    public bool IsDone => !this.Exists();

    public void EveryFrame()
    {
        // The sound has begun at the end of the frame before. A device that stands still must not hold the movie.
        _start ??= Clock.RealNow;
        var due = (int)((Clock.RealNow - _start) / _movie.PictureLength);
        if (due < _movie.PictureCount && !Input.AnyPressed)
            _pictures.Show(due);
        else
            Node.Destroy();
    }

    public MovieScreen Show(MovieFile movie, int width, int height)
    {
        _movie = movie;
        _screen = new Texture(width, height);
        _pictures = new MoviePictures(movie, _screen);
        Node.Add<Canvas>().Order = OverEverything;
        AddPicture("Background").Color = Color.Black;
        var picture = AddPicture("Picture");
        picture.Sprite = new Sprite(_screen, new Rect(0, 0, width, height), new Vector2(0.5f));
        picture.KeepAspect = true;

        var sound = Node.Add<SoundSource>();
        sound.Sound = movie.Sound;
        sound.Play();
        return this;
    }

    protected override void OnDestroyed()
    {
        _screen.Destroy();
        _movie.Sound?.Destroy();
    }

    private Picture AddPicture(string name)
    {
        var node = new Node(name, Node);
        var area = node.Add<UiRect>();
        area.AnchorLow = Vector2.Zero;
        area.AnchorHigh = Vector2.One;
        area.Extra = Vector2.Zero;
        return node.Add<Picture>();
    }
}
