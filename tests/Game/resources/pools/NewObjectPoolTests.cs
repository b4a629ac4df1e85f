/*
 * Checks that a pool with room for one object resets what it takes back and leaves a surplus
 * object alone.
 */
namespace Game.Tests;

public class NewObjectPoolTests
{
    [Fact]
    public void A_returned_object_comes_back_empty_unless_the_pool_was_full()
    {
        using var world = new TestWorld(); // a pool belongs to the main thread
        var pool = new NewObjectPool<HandleParam>(1);
        var (first, second) = (pool.GetObject(), pool.GetObject());
        first.AssetName = second.AssetName = "archer";
        // A default quaternion is all zeros and differs from Identity, so the later comparison
        // proves a real reset.
        first.rotation = default;

        pool.ReturnObject(first);
        pool.ReturnObject(second);

        Assert.Same(first, pool.GetObject());
        Assert.Equal(("", Quaternion.Identity), (first.AssetName, first.rotation));
        Assert.Equal("archer", second.AssetName);
        Assert.NotSame(second, pool.GetObject());
    }
}
