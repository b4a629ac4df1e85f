/*
 * Shows a picture over black and closes on a touch. Show builds both pictures under the
 * component's own node; EveryFrame destroys that node, and whoever waits sees IsDone turn true
 * because the component no longer exists.
 */
namespace Engine;

/// <summary>A picture on black over everything, until the first touch or the end of the scene.</summary>
internal sealed class MovieScreen : Component, IEveryFrame, IWaitable
{
    private const int OverEverything = 10_000;

    public bool IsDone => !this.Exists();

    public void EveryFrame()
    {
        for (var i = 0; i < Input.TouchCount; i++)
        {
            // A finger held since an earlier frame is Still or Moved and does not close the
            // picture.
            if (Input.GetTouch(i).Phase == TouchPhase.Began)
                Node.Destroy();
        }
    }

    public MovieScreen Show(Texture texture)
    {
        Node.Add<Canvas>().Order = OverEverything;
        AddPicture("Background").Color = Color.Black;
        var picture = AddPicture("Picture");
        picture.Sprite = new Sprite(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f));
        picture.KeepAspect = true;
        return this;
    }

    private Picture AddPicture(string name)
    {
        var node = new Node(name, Node);
        var area = node.Add<UiRect>();
        area.AnchorLow = Vector2.Zero;
        area.AnchorHigh = Vector2.One;
        area.Extra = Vector2.Zero;
        return node.Add<Picture>();
    }
}
