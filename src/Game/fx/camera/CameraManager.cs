namespace Meridel;

/// <summary>The cameras as scripts see them. Scenes bring their own.</summary>
public sealed class CameraManager
{
    public static CameraManager Instance { get; } = new();

    public void Startup() { }

    public void Shutdown() { }

    public Camera? GetMainCamera() => Camera.Main;

    public void CreateCityCamera() => Create();

    public void CreateBattleCamera() => Create();

    private static void Create() => NewPool.Camera?.BuildObj("FreeLookCameraCity", static (_, _, _) => { }, null);
}
