namespace Engine;

public static class Scenes
{
    public static string ActiveName => throw null!;
    public static void Load(string name) => throw null!;
    public static Request<string> LoadLater(string name) => throw null!;
    public static Node? Find(string path) => throw null!;
    public static Node? FindTagged(string tag) => throw null!;
    public static T? First<T>() where T : class => throw null!;
}
