namespace Engine;

/// <summary>What takes the place of a missing asset, so that the rest can be shown.</summary>
internal static class StandIn
{
    private static Sprite Transparent =>
        field.OrNull() ?? (field = new Sprite(new Texture(1, 1), new Rect(0, 0, 1, 1), new Vector2(0.5f)));

    public static EngineObject? For(Type type) => type.Name switch
    {
        nameof(Texture) => Texture.White,
        nameof(Sprite) => Transparent,
        nameof(Shader) => Shader.Grey,
        nameof(Mesh) => new Mesh(),
        nameof(Sound) => new Sound("Silence", [0], 1, 22050),
        _ => null,
    };
}
