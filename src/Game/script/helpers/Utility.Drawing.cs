/*
 * Sets the draw order of scene nodes, copies materials, lets a camera draw into a texture that a
 * picture shows, and puts atlas sprites on scene objects. SetImgCameraRender takes a target from
 * GetTemporaryRender when the camera has none. SetTextureFromUISprite works through a UIImage on
 * the same node, whose load handler calls ShowPart to write the sprite into the material. Nothing
 * is kept here between calls; targets, materials and components stay with the engine's objects.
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

        // Inactive drawables are collected too, so they already have the right order when they are
        // switched on later.
        var found = new List<Drawable>();
        go!.GetAllBelow(found, inactive: true);
        foreach (var drawable in found)
            drawable.Order = sortingOrder;
    }

    public static Material CopeMaterialByMaterial(Material temp) => new(temp);

    /// <summary>
    /// Null when the target could not be made, so a caller has to test the result before it draws.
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
        var material = img.MakeOwnMaterial();
        // A camera that already has a target keeps it, so repeated calls share one texture. If
        // making one failed, the picture keeps its sprite.
        cam.Target ??= GetTemporaryRender();
        if (cam.Target is not { } target)
            return;

        material.MainTexture = target;
        img.Sprite = null; // it would cover the texture
    }

    /// <summary>Shows a sprite of an atlas on a thing of the scene.</summary>
    public static void SetTextureFromUISprite(Node? go, string propertyName, string packagePath, string spriteName)
    {
        if (!go.Exists())
            return;

        if (go!.Get<Drawable>() is not { } drawable)
        {
            Repo.LogError($"SetTextureFromUI {go.Name} Renderer is null");
            return;
        }

        if (drawable.Shared is not { } material)
        {
            Repo.LogError($"SetTextureFromUI {go.Name} Material is null");
            return;
        }

        var image = go.Get<UIImage>() ?? go.Add<UIImage>();
        image.imageType = UIImage.ImageType.SPRITE;
        image.imagePath = packagePath;
        image.imagePackagePath = packagePath + ResourceBundleManager.STR_RESOURCE_POSTNAME;
        // Set before the sprite is named below, so that the handler is there when loading ends. A
        // null sprite leaves the material as it was.
        image.OnLoadOK = sprite =>
        {
            if (sprite is not null)
                ShowPart(material, Shader.Id(propertyName), sprite);
        };
        image.SpriteName = spriteName;
    }

    /// <summary>
    /// A sprite may fill only a part of its texture, so size and offset are passed as shares of the
    /// whole. An area of 128 by 64 at (256, 512) in a texture of 1024 by 1024 gives the size
    /// (0.125, 0.0625) and the offset (0.25, 0.5).
    /// </summary>
    private static void ShowPart(Material material, int property, Sprite sprite)
    {
        var whole = new Vector2(sprite.Texture.Width, sprite.Texture.Height);
        material.Set(property, sprite.Texture);
        material.SetArea(
            property, new Vector2(sprite.Area.Width, sprite.Area.Height) / whole, new Vector2(sprite.Area.X, sprite.Area.Y) / whole);
    }
}
