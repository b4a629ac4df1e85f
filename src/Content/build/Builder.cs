/*
 * Turns the source folder into the package folder, or returns a list of faults. Build reads the
 * sources and stops early if the stamp still matches; otherwise Check loads and checks them, and
 * the package is written only if no fault was noted. Check also leaves results on shared objects
 * that the writing half relies on: References and IsBuiltIn on the source files, and the panel
 * lists in a field. So packing must come after Check, and the stamp after all else.
 */
namespace Meridel.Content;

/// <summary>Makes the package folder of the sources. The same sources give the same bytes.</summary>
internal sealed class Builder(string sourceFolder, string packageFolder, PackCipher cipher)
{
    public const string ProjectFile = "project.json", SettingsFile = "settings.json";

    private const string BundleFolder = Package.BundleFolder, ShaderListFile = "shaders/builtinshaderlist";

    /// <summary>
    /// Nothing empties these, so a second Build on the same object starts with the lines of the
    /// first.
    /// </summary>
    private readonly Faults _faults = new(), _warnings = new();
    /// <summary>
    /// Filled at the end of Check, packed by Build.
    /// </summary>
    private SortedDictionary<string, byte[]> _panelLists = [];

    /// <summary>What the last build found unwise, but built all the same.</summary>
    public IReadOnlyCollection<string> Warnings => _warnings.Lines;

    /// <summary>Writes nothing when there are faults, nor when nothing changed.</summary>
    /// <returns>The faults, each with file and place.</returns>
    public IReadOnlyCollection<string> Build()
    {
        var sources = Sources.Read(sourceFolder, _faults);
        // The stamp hashes the sources when it is constructed, so it must come before Check: the
        // Bytes of a file can still be set later.
        var stamp = new BuildStamp(packageFolder, sources);
        // With faults from reading, the build goes on, so that one run reports those of the checks
        // too.
        if (_faults.Lines.Count == 0 && stamp.IsCurrent())
            return [];

        var project = Check(sources);
        var settings = PackageSettings.Read(sources, _faults);
        // RemoveOthers skips links below this folder, but would follow the folder itself if that
        // were a link, and delete files elsewhere.
        if (new DirectoryInfo(Path.Combine(packageFolder, BundleFolder)) is { LinkTarget: not null } link)
            _faults.Add(link, "is a link, and the build clears this folder of all that it has not made");

        if (_faults.Lines.Count > 0)
            return _faults.Lines;

        var package = new Package(packageFolder);
        // Needs a finished Check: BundleOf asks for IsBuiltIn, and the manifest follows
        // References.
        var plan = new BundlePlan(sources);
        LoadingSceneCheck.Run(sources, plan, project, _warnings);
        // Comes before the manifest, which asks HashOf for each bundle, and that knows only what
        // was added.
        foreach (var (name, files) in plan.Bundles)
            package.Add($"{BundleFolder}/{name}", files, cipher);

        // These lie in the bundle folder, so RemoveOthers would delete them if they were not added
        // first.
        foreach (var (path, list) in _panelLists)
            package.Add($"{BundleFolder}/{path}", list);

        package.Add(
            $"{BundleFolder}/{BundleFolder}",
            "assetbundlemanifest.json",
            plan.Manifest(name => package.HashOf($"{BundleFolder}/{name}")));
        package.Add(Assets.StartBundle, StartFiles(sources, project), cipher: null);
        // Null here only when there is no settings file; an incomplete one is a fault and has
        // ended the build.
        if (settings.PatchList is not null)
            package.Add(PatchListFile.Name, settings.PatchList);

        if (sources.Find(PlayMV.MovieFile) is { } movie)
            package.Add(PlayMV.MovieFile, movie.Bytes);

        // With a leading slash, Path.Combine would drop the package folder and give a path from
        // the root.
        if (settings.ShareIcon is not null)
            package.Add(TwitterShare.Share_Icon_Big_Image_name.TrimStart('/'), settings.ShareIcon.Bytes);

        package.RemoveOthers();
        ResourceList.WriteInto(packageFolder, settings.Version);
        package.Include(ResourceList.OwnFiles);
        // Last, since it records the length that each noted file now has on disk. A build that
        // breaks off earlier writes no stamp.
        stamp.Write(package);
        return [];
    }

    /// <summary>Loads everything once, in a world without a window, and adds what is computed.</summary>
    private Project Check(Sources sources)
    {
        if (sources.Find(ProjectFile) is not { } file)
        {
            // The remaining checks are skipped, and the empty project is never packed, because
            // this fault ends Build.
            _faults.Add($"content/{ProjectFile}", "is missing");
            return new Project();
        }

        var folder = Directory.CreateTempSubdirectory("content-").FullName;
        try
        {
            // Disposed when the try block is left, and so before the finally block deletes the
            // folder it was given.
            using var world = new World(new WorldOptions(new HeadlessFront(), [typeof(Game).Assembly], folder, folder));
            var assets = new SourceAssets(sources, _faults);
            var project = assets.ReadProject(file);
            Layers.Define(project.Layers);
            foreach (var scene in project.Scenes)
            {
                // StartFiles silently passes over a scene that it cannot find, so the gap must be
                // reported here.
                if (sources.Find($"scenes/{scene}") is null)
                    _faults.Add(file, $"there is no scene \"{scene}\"");
            }

            new StageExport(sources, assets, _faults).Run();
            var tables = new Tables();
            var texts = new TextCheck(tables, _faults);
            foreach (var source in sources.Assets)
            {
                // Loading also fills References, on which the bundles' needs and the start bundle
                // depend.
                assets.Check(source);
                texts.Check(source);
            }

            var names = new NameCheck(assets, sources, tables, _faults);
            names.Run();
            new RuleCheck(sources, tables, _faults).Run();
            DeckCheck.Run(sources, tables, _faults);
            new UnitCheck(assets, sources, tables, names, _faults).Run();
            new LanguageCheck(assets, sources, tables, project.Fonts, _faults).Run();

            CheckMovie(sources);
            NoteBuiltInShaders(sources, assets);
            _panelLists = PanelLists.Of(sources, assets);
            return project;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private void CheckMovie(Sources sources)
    {
        if (sources.Find(PlayMV.MovieFile) is not { } file)
            return;

        try
        {
            // Constructed only to see whether it throws; the object itself is not used.
            _ = new MovieFile(file.Bytes);
        }
        catch (InvalidDataException e)
        {
            _faults.Add(file, $"cannot be played: {e.Message}");
        }
    }

    /// <summary>The game looks for some shaders in the start bundle, and for all others in their pack.</summary>
    private void NoteBuiltInShaders(Sources sources, SourceAssets assets)
    {
        if (sources.Find(ShaderListFile) is not { } list)
            return;

        // A list without a ShaderList counts as empty here, and adds no fault.
        foreach (var name in assets.Get<Node>(list)?.Get<ShaderList>()?.m_shaderNames ?? [])
        {
            if (sources.Find($"shaders/{name}") is { Kind: AssetKind.Shader } shader)
                shader.IsBuiltIn = true;
            else
                _faults.Add(list, $"there is no shader \"{name}\"");
        }
    }

    /// <summary>What is shown before the other bundles can be opened: built-in scenes, engine shaders, and all that these need.</summary>
    private static List<SourceFile> StartFiles(Sources sources, Project project)
    {
        var files = new List<SourceFile>();
        foreach (var scene in project.Scenes)
            Take(sources.Find($"scenes/{scene}"));

        // Settings count as built-in as well, so project.json gets into the start bundle this way.
        foreach (var file in sources.Files)
        {
            if (file.IsBuiltIn)
                Take(file);
        }

        // References is a set without a promised order; sorting keeps the bytes the same from
        // build to build.
        files.Sort((a, b) => string.CompareOrdinal(a.Asset, b.Asset));
        return files;

        // Adds a file before following its references, so a circle ends: if a needs b and b needs
        // a, the second visit to a finds it in the list. A file taken only because it is needed is
        // not marked built-in, and so stays in its usual bundle too.
        void Take(SourceFile? file)
        {
            if (file is null || files.Contains(file))
                return;

            files.Add(file);
            foreach (var needed in file.References)
                Take(needed);
        }
    }
}
