namespace Meridel;

/// <summary>Shows a picture by name. Until it is loaded, the image is transparent.</summary>
public sealed class UIImage : Component, IEveryFrame
{
    public enum ImageType { SPRITE, TEXTURE, NONE }

    private static Sprite? sharedTransparentSprite;

    // Put together once: a battle shows the same portraits with every death.
    private static readonly Dictionary<(string Path, string Name), (string Key, string Bundle)> KnownNames = [];

    private Picture? image;
    private int _request; // grows with every change: what was asked for earlier comes too late

    private bool isSetColor; // a fade is running
    private Vector4 _oldcolor, _newColor;
    private float time, _changColorTime;

    /// <summary>Shows nothing any more once it is disabled.</summary>
    public bool disableSetNull;

    /// <summary>Loads imageName when it is created.</summary>
    public bool AwakeSet;
    public ImageType imageType = ImageType.NONE;

    /// <summary>Folder and name of the picture among the resources.</summary>
    public string imagePath = "", imageName = "";

    /// <summary>The bundle of a sprite. Textures have bundles of their own.</summary>
    public string imagePackagePath = "";

    /// <summary>The picture has arrived, or null when there is none.</summary>
    public Action<Sprite?>? OnLoadOK;

    /// <summary>Shows this picture of a bundle with many.</summary>
    public string SpriteName
    {
        get => imageName;
        set => Show(value, ImageType.SPRITE);
    }

    /// <summary>Shows this picture, which has a bundle of its own.</summary>
    public string TextureName
    {
        get => imageName;
        set => Show(value, ImageType.TEXTURE);
    }

    /// <summary>From now on shows this, whatever was asked for before.</summary>
    public void SetSprite(Sprite? sprite)
    {
        _request++;
        if (!this.Exists() || FindImage() is null && sprite is null)
            return;

        CreateDefault();
        image ??= Node.Add<Picture>();
        image.Sprite = sprite ?? sharedTransparentSprite; // without any it would be a white rectangle
    }

    public void SetDefaultSprite()
    {
        CreateDefault();
        SetSprite(sharedTransparentSprite);
    }

    /// <summary>Makes the transparent picture, one for all.</summary>
    public void CreateDefault()
    {
        if (sharedTransparentSprite.Exists())
            return;

        var texture = new Texture(1, 1) { Name = "SharedTransparentTexture" };
        sharedTransparentSprite = new Sprite(texture, new(0, 0, 1, 1), new(0.5f, 0.5f)) { Name = "SharedTransparentSprite" };
    }

    /// <summary>Loads the picture that the fields name.</summary>
    public void GetSprite(ImageType type)
    {
        if (FindImage() is null)
            return;

        if (string.IsNullOrEmpty(imageName) || type is not (ImageType.SPRITE or ImageType.TEXTURE))
        {
            SetSprite(null);
            return;
        }

        var (key, ownBundle) = NamesOf(imagePath, imageName);
        var bundle = type == ImageType.SPRITE ? imagePackagePath : ownBundle;
        var request = ++_request;
        UISprite.GetSprite(key, bundle, Take, (int)type);

        void Take(Sprite? sprite)
        {
            if (request == _request)
                LoadSpriteOkCallback(sprite);
        }
    }

    public void LoadSpriteOkCallback(Sprite? sprite)
    {
        if (!this.Exists())
            return;

        SetSprite(sprite);
        OnLoadOK?.Invoke(sprite);
    }

    /// <summary>Fades to the colour in this time.</summary>
    public void SetColor(Color color, float seconds)
    {
        if (FindImage() is not { } shown)
            return;

        isSetColor = seconds > 0;
        if (!isSetColor)
            shown.Color = color;

        (_oldcolor, _newColor) = (Channels(shown.Color), Channels(color));
        (time, _changColorTime) = (Clock.Now, seconds);
    }

    public void EveryFrame()
    {
        if (!isSetColor || image is null)
            return;

        var color = Vector4.Lerp(_oldcolor, _newColor, Math.Min((Clock.Now - time) / _changColorTime, 1));
        if (Vector4.Distance(color, _newColor) <= 0.1f)
        {
            color = _newColor;
            isSetColor = false;
        }

        image.Color = new(color.X, color.Y, color.Z, color.W);
    }

    protected override void OnCreated()
    {
        // A script may have asked for a picture while the panel was still hidden.
        if (!AwakeSet || string.IsNullOrEmpty(imageName) || imageType == ImageType.NONE || _request > 0)
            return;

        var end = imageName.IndexOf('.');
        Show(end < 0 ? imageName : imageName[..end], imageType);
    }

    protected override void OnDisabled()
    {
        if (disableSetNull)
            SetSprite(null);
    }

    private void Show(string name, ImageType type)
    {
        SetDefaultSprite();
        imageName = name;
        GetSprite(type);
    }

    private static (string Key, string Bundle) NamesOf(string path, string name)
    {
        if (!KnownNames.TryGetValue((path, name), out var names))
        {
            var key = $"{path}/{name}";
            KnownNames[(path, name)] = names = (key, key + ResourceBundleManager.STR_RESOURCE_POSTNAME);
        }

        return names;
    }

    private Picture? FindImage() => image ??= Node.Get<Picture>();

    private static Vector4 Channels(Color color) => new(color.R, color.G, color.B, color.A);
}
