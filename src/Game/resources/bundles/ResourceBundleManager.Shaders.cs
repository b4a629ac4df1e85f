using System.Collections;

namespace Meridel;

// Two bundles give the shaders: one only names those that the engine has anyway, the other holds the game's own.
public sealed partial class ResourceBundleManager
{
    /// <summary>Fills the shader manager. The start-up load waits for it.</summary>
    public IEnumerator PrepareAssetBundle()
    {
        // An update may have replaced the manifest since the first start. Without one there is nothing to wait for:
        // the start-up load must reach its end, where the player is told.
        if (!TryStartup())
            yield break;

        yield return LoadShaders("BuiltinShader", AddBuiltinShaders);
        yield return LoadShaders("CustomShader", AddCustomShaders);
    }

    private IEnumerator LoadShaders(string word, Action<Bundle> add)
    {
        var name = Utility.GetMd5Hash(word);
        SaveFileTool.LoadAssetPath(name);
        if (Repo.IsLoad)
            Repo.Log($"Load {word}: {name}");

        using var lease = new BundleLease();
        yield return Open(name, lease);

        if (lease.Main is { } bundle)
            add(bundle);
        else
            Repo.LogError("Load shader asset bundle failed at: " + name);
    }

    private static void AddBuiltinShaders(Bundle bundle)
    {
        if ((bundle.Load("BuiltinShaderList", typeof(Node)) as Node)?.Get<ShaderList>() is not { } list)
            return;

        foreach (var name in list.m_shaderNames)
        {
            if (!string.IsNullOrEmpty(name) && !ResourceShaderManager.Instance.Add(Assets.BuiltIn<Shader>(name)))
                Repo.LogError("Add built-in shader into manager failed at: " + name);
        }
    }

    private static void AddCustomShaders(Bundle bundle)
    {
        var shaders = new List<EngineObject>();
        bundle.LoadAll(typeof(Shader), shaders);
        foreach (var shader in shaders)
        {
            if (!ResourceShaderManager.Instance.Add((Shader)shader))
                Repo.LogError("Add shader into manager failed at: " + shader.Name);
        }
    }
}
