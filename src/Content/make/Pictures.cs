using SkiaSharp;

namespace Meridel.Content;

internal static class Pictures
{
    public static byte[] Encode(SKBitmap picture)
    {
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }
}
