namespace Meridel;

/// <summary>Makes the objects that all scenes share. There is one in a process, and it outlives its scene.</summary>
public sealed class GlobalObjectCreator : Component
{
    private static int _id; // of the last one created

    public Node?[] _globalPrefab = [];

    private int _thisId;

    public static GlobalObjectCreator? Instance { get; private set; }

    private bool _isValid => _thisId == 1;

    protected override void OnCreated()
    {
        _thisId = ++_id;
        if (!_isValid)
        {
            Node.Destroy();
            return;
        }

        Instance = this;
        Node.KeepAcrossScenes();
    }

    protected override void OnDestroyed()
    {
        if (_isValid)
            Instance = null;
    }

    public void CreateObject()
    {
        foreach (var template in _globalPrefab)
        {
            if (!template.Exists())
                continue;

            var made = template.Clone();
            made.Name = template.Name;
            made.KeepAcrossScenes();
        }
    }
}
