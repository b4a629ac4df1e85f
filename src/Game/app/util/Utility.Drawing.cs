/*
 * Sets the drawing order of a whole node tree, copies materials, and shows a camera's view in a
 * picture through a render target.
 */
namespace Meridel;

// Materials, cameras that draw into a picture, and screenshots.
public static partial class Utility
{
    private const int TargetSize = 1024;

    public static void SetRendererSortingOrder(Node? go, int sortingOrder)
    {
        if (!go.Exists())
            return;

        var found = new List<Drawable>();
        // Hidden nodes are included, so they already have the right order when they are shown.
        go!.GetAllBelow(found, inactive: true);
        foreach (var drawable in found)
            drawable.Order = sortingOrder;
    }

    public static Material CopeMaterialByMaterial(Material temp) => new(temp);

    /// <summary>
    /// Makes a new target at each call; null when it cannot be created.
    /// </summary>
    public static RenderTarget? GetTemporaryRender()
    {
        var target = new RenderTarget(TargetSize, TargetSize, depthBits: 24);
        if (target.Make())
            return target;

        Repo.LogError("Heat distortion cheap system will not work, because can not create the needed render texture!");
        return null;
    }

    /// <summary>Shows in the picture what the camera sees.</summary>
    public static void SetImgCameraRender(Picture img, Camera cam)
    {
        // A copy, so that other pictures with the same material do not show this camera.
        img.Material = img.Material is { } shared ? new Material(shared) : null;
        // A target the camera already has is kept. If none can be made, the copied material keeps
        // its texture.
        cam.Target ??= GetTemporaryRender();
        if (cam.Target is { } target)
            img.Material?.MainTexture = target;
    }
}
