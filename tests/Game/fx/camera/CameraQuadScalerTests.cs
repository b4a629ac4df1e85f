/*
 * Checks that the quad is rescaled when the shape of the screen changes.
 */
namespace Game.Tests;

public sealed class CameraQuadScalerTests : TestGame
{
    private readonly Vector2 _screen = Front.ScreenSize;

    public override void Dispose()
    {
        Front.ScreenSize = _screen;
        Frame();
        base.Dispose();
    }

    /// <summary>
    /// At 16:9 the scale stays 2. 4:3 is narrower by a factor of 4/3, 2:1 is wider by 1.125, and
    /// the scale grows by that factor.
    /// </summary>
    [Theory]
    [InlineData(1600, 900, 2)]
    [InlineData(1200, 900, 2 * 4 / 3f)]
    [InlineData(1800, 900, 2 * 1.125f)]
    public void The_quad_covers_every_shape_of_the_screen(int width, int height, float scale)
    {
        var quad = new Node("Quad") { LocalScale = new Vector3(2) };
        quad.Add<CameraQuadScaler>();

        Front.ScreenSize = new Vector2(width, height);
        Frame();

        Assert.Equal(scale, quad.LocalScale.X, 4);
        quad.DestroyNow();
    }
}
