namespace Engine;

/// <summary>Changes scenes and finds active nodes, kept ones too.</summary>
public static class Scenes
{
    private static readonly Queue<Change> Waiting = new();

    /// <summary>With the letters that Load was given; empty before the first scene.</summary>
    public static string ActiveName { get; private set; } = "";

    /// <summary>Replaces the scene at the end of this frame. Its bundle must be open until then.</summary>
    public static void Load(string name)
    {
        if (Enqueue(name, null) is { } change)
            change.IsReady = true;
    }

    /// <summary>Decodes on other threads first. The result is the scene's name.</summary>
    public static Request<string> LoadLater(string name)
    {
        var request = new Request<string>();
        if (Enqueue(name, request) is not { } change)
            return request;

        var ahead = change.Ahead = new DecodeAhead(change.Bundle, change.Index);
        ContentLoop.RunAside(() => ahead.Run(progress => request.Progress = progress), (_, _) => change.IsReady = true);
        return request;
    }

    /// <summary>"A/B" at any depth.</summary>
    public static Node? Find(string path)
    {
        var (first, rest) = path.Split('/', 2) is [var head, var tail] ? (head, tail) : (path, "");
        return FirstNode((first, rest), static (node, wanted) =>
            node.Name != wanted.first ? null
            : wanted.rest.Length == 0 ? node
            : node.Find(wanted.rest) is { ActiveInTree: true } found ? found : null);
    }

    public static Node? FindTagged(string tag) => FirstNode(tag, static (node, wanted) => node.Tag == wanted ? node : null);

    public static T? First<T>() where T : class
    {
        foreach (var root in World.Running.Roots)
        {
            if (root.ActiveInTree && root.GetBelow<T>() is { } found)
                return found;
        }

        return null;
    }

    /// <summary>One change a frame, in the order asked for; one that is not ready holds up those behind it.</summary>
    internal static void ChangeIfReady()
    {
        if (!Waiting.TryPeek(out var change) || !change.IsReady)
            return;

        Waiting.Dequeue();

        // Even when everybody waits, many threads decode faster than one.
        change.Ahead ??= new DecodeAhead(change.Bundle, change.Index).Run();
        var isShown = Show(change);
        change.Request?.Finish(isShown ? change.Name : null, isShown ? null : "the scene could not be read");
        change.Ahead.Drop();
    }

    internal static void Reset()
    {
        Waiting.Clear();
        ActiveName = "";
    }

    private static Change? Enqueue(string name, Request<string>? request)
    {
        if (OpenBundles.LocateScene(name) is var (bundle, index))
        {
            var change = new Change(name, bundle, index, request);
            Waiting.Enqueue(change);
            return change;
        }

        EngineLog.Write(LogKind.Error, $"Scene \"{name}\" not loaded: no open bundle has it");
        if (request is not null)
            MainThread.Post(() => request.Finish(null, "no open bundle has it"));

        return null;
    }

    private static bool Show(Change change)
    {
        if (change.Bundle.ReadScene(change.Index) is not { } file)
            return false;

        World.Running.ClearScene();
        ActiveName = change.Name;
        var settings = new SceneSettings();
        var roots = new ObjectReader(change.Bundle.AssetNames[change.Index], OpenBundles.Source).ReadScene(file.RootElement, settings);
        settings.Apply();
        Node.Wake(roots);
        return true;
    }

    // Depth first, active nodes only.
    private static Node? FirstNode<T>(T wanted, Func<Node, T, Node?> match)
    {
        foreach (var root in World.Running.Roots)
        {
            if (Below(root, wanted, match) is { } found)
                return found;
        }

        return null;
    }

    private static Node? Below<T>(Node node, T wanted, Func<Node, T, Node?> match)
    {
        if (!node.ActiveInTree)
            return null;

        if (match(node, wanted) is { } hit)
            return hit;

        for (var i = 0; i < node.ChildCount; i++)
        {
            if (Below(node.Child(i), wanted, match) is { } found)
                return found;
        }

        return null;
    }

    private sealed class Change(string name, Bundle bundle, int index, Request<string>? request)
    {
        public string Name => name;
        public Bundle Bundle => bundle;
        public int Index => index;
        public Request<string>? Request => request;
        public DecodeAhead? Ahead { get; set; }
        public bool IsReady { get; set; }
    }
}
