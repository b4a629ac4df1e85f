namespace Game.Tests;

public sealed class SunShadowsTests : TestGame
{
    [Fact]
    public void The_ground_knows_where_the_sun_sees_it()
    {
        var ground = new Material(shader: null!); // draws grey, and keeps what it is told
        var sun = new Node("Sun") { Active = false, Position = new Vector3(10, 50, 20), Angles = new Vector3(90, 0, 0) };
        var camera = sun.Add<Camera>();
        (camera.Orthographic, camera.HalfHeight) = (true, 5);
        sun.Add<SunShadows>().Ground = [ground];
        sun.Active = true;
        Frame();

        // Seen from above: x leads to the right in the picture, z upwards. The ground's height plays no part.
        Assert.Equal(new Vector2(0.5f, 0.5f), InPicture(ground, new Vector3(10, 0, 20)));
        Assert.Equal(new Vector2(1, 0.5f), InPicture(ground, new Vector3(15, 3, 20)));
        Assert.Equal(new Vector2(0.5f, 0), InPicture(ground, new Vector3(10, 0, 15)));
        Assert.Same(camera.Target, ground.GetTexture(Shader.Id("_SunMap")));
        Assert.False(camera.Enabled); // one picture lasts

        sun.DestroyNow();
        Assert.Null(ground.GetTexture(Shader.Id("_SunMap")));
    }

    private static Vector2 InPicture(Material ground, Vector3 place)
    {
        var x = Vector4.Dot(ground.Get(Shader.Id("_SunMapX")), new Vector4(place, 1));
        var y = Vector4.Dot(ground.Get(Shader.Id("_SunMapY")), new Vector4(place, 1));
        return new(MathF.Round(x, 4), MathF.Round(y, 4));
    }
}
