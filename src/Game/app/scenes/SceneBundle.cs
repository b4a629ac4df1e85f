using System.Collections;

namespace Meridel;

/// <summary>An engine scene and its bundle, which is held until the scene stands.</summary>
internal sealed class SceneBundle : IDisposable
{
    private readonly string _name;
    private readonly SceneRequest _request;
    private Request<string>? _scene;
    private bool _isLeft;

    public SceneBundle(string name)
    {
        _name = name;
        _request = ResourceBundleManager.Instance.LoadScene(Path, (_, _) => OnOpened(), unloadWhenFinish: false);
    }

    private string Path => "Scenes/" + _name;

    public IEnumerator Open()
    {
        yield return _request;
        if (_request.HasFailed)
            throw new InvalidDataException($"The bundle of scene {_name} cannot be opened");
    }

    /// <summary>Takes the place of the present scene, and reports progress on the way.</summary>
    public IEnumerator Show(float from, float stride, float done)
    {
        var scene = _scene = Scenes.LoadLater(_name);
        while (!scene.IsDone)
        {
            Scene.Report(from + stride * scene.Progress);
            yield return null;
        }

        if (scene.Error is { } reason)
            throw new InvalidDataException($"Scene {_name} cannot be shown: {reason}");

        Scene.Report(done);
        yield return null;
    }

    public void Dispose()
    {
        if (_isLeft)
            return;

        _isLeft = true;
        if (_scene is { IsDone: false })
            Game.Instance?.Run(CloseAfter(_scene));
        else if (_request is { IsDone: true, HasFailed: false })
            ResourceBundleManager.Instance.UnloadSceneResource(Path);
    }

    // A scene that was asked for comes all the same, and needs its bundle.
    private IEnumerator CloseAfter(Request<string> scene)
    {
        yield return scene;
        ResourceBundleManager.Instance.UnloadSceneResource(Path);
    }

    // The load may have been called off before.
    private void OnOpened()
    {
        if (_isLeft)
            ResourceBundleManager.Instance.UnloadSceneResource(Path);
    }
}
