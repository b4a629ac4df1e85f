/*
 * Turns a sprite's area into shares of its texture's size: 32 by 32 at 32, 0 in a 128 by 64
 * texture gives 0.25, 0, 0.5, 0.5.
 */
namespace Engine;

internal static class SpriteArea
{
    extension(Sprite sprite)
    {
        /// <summary>Low and high corner in texture coordinates.</summary>
        public Vector4 Coordinates
        {
            get
            {
                var (area, texture) = (sprite.Area, sprite.Texture);
                return new Vector4(area.X, area.Y, area.X + area.Width, area.Y + area.Height)
                    / new Vector4(texture.Width, texture.Height, texture.Width, texture.Height);
            }
        }
    }
}
