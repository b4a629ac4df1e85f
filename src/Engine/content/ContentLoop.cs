namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class ContentLoop
{
    // Work that began in an earlier world must not end in this one.
    private static int _world;

    /// <summary>How much work has been put aside and not handed over yet.</summary>
    public static int UnderWay { get; private set; }

    /// <summary>Opens start.bundle, without which nothing can be shown, and shows the first scene.</summary>
    public static void Start(WorldOptions options)
    {
        var file = Path.Combine(options.PackageFolder, Assets.StartBundle);
        if (!File.Exists(file) && options.Front is HeadlessFront)
            return; // tests and tools need no package

        var bundle = Bundle.Open(file) ?? throw new FileNotFoundException($"The program cannot start without {file}", file);
        Assets.Start = bundle;
        Project.Current = ReadProject(bundle);
        Layers.Define(Project.Current.Layers);
        if (Project.Current.Scenes is [var first, ..])
        {
            Scenes.Load(first);
            Scenes.ChangeIfReady();
        }
    }

    /// <summary>Reads the least there is, so that the first real file finds the reader ready.</summary>
    public static void WarmUp()
    {
        using var json = ObjectReader.Parse("""{ "Scenes": [""] }"""u8.ToArray());
        new ObjectReader("", OpenBundles.Source).ReadData(new Project(), json.RootElement);
        FieldMap.Of(typeof(Camera));
    }

    /// <summary>At the end of a frame: a scene that is ready replaces the old one.</summary>
    public static void ChangeScene() => Scenes.ChangeIfReady();

    public static void Reset()
    {
        _world++;
        UnderWay = 0;
        Scenes.Reset();
        OpenBundles.Reset();
        Assets.Start = null;
        Project.Current = new Project();
    }

    /// <summary>
    /// Works on the thread pool and hands the result, or the reason why there is none, over at the start of a later frame.
    /// </summary>
    public static void RunAside<T>(Func<T> work, Action<T?, string?> done) where T : class
    {
        var world = _world;
        UnderWay++;
        if (World.Current is { Options.IsRepeatable: true })
            Work(null);
        else
            ThreadPool.UnsafeQueueUserWorkItem(Work, null);

        void Work(object? _)
        {
            T? result = null;
            string? error = null;
            try
            {
                result = work();
            }
            catch (Exception e)
            {
                error = e.Message;
            }

            MainThread.Post(() =>
            {
                if (world != _world)
                {
                    (result as IDisposable)?.Dispose();
                    return;
                }

                UnderWay--;
                done(result, error);
            });
        }
    }

    private static Project ReadProject(Bundle bundle)
    {
        const string File = "project.json";
        if (bundle.Load(File, typeof(RawAsset)) is not RawAsset file)
            throw new InvalidDataException($"{bundle.Name} has no {File}");

        using var json = ObjectReader.Parse(file.Bytes);
        return (Project)new ObjectReader(File, OpenBundles.Source).ReadData(new Project(), json.RootElement);
    }
}
