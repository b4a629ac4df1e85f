namespace Engine;

/// <summary>A full-screen pass of the camera on this node. The material gets the picture as "_MainTex".</summary>
public abstract class ImageEffect : Component
{
    internal static readonly RunningList<ImageEffect> Running = [];

    public Material? Material;

    internal bool IsOn(Node camera) => Node == camera && Material.Exists();

    internal static int CountOn(Node camera)
    {
        var count = 0;
        foreach (var effect in Running)
            if (effect.IsOn(camera))
                count++;
        return count;
    }

    internal override IRunningList ListedIn => Running;
}
