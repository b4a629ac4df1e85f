namespace Game.Tests;

public class ClassPoolTests
{
    [Fact]
    public void The_longest_unused_goes_out_first_and_the_pool_shrinks_to_its_capacity()
    {
        var nodes = new List<PooledThing>();
        for (var i = 0; i < 60; i++)
            nodes.Add(ClassPool<PooledThing>.Create());

        foreach (var node in nodes[..16])
            ClassPool<PooledThing>.Delete(node);

        Assert.Same(nodes[0], ClassPool<PooledThing>.Create());
        Assert.Equal("init release init", nodes[0].Calls);
        Assert.Equal(
            "ClassPool<Game.Tests.ClassPoolTests+PooledThing>: Allocated: 60, Used: 45, Unused: 15.",
            ClassPool<PooledThing>.Report());

        ClassPool<PooledThing>.Shrink();
        Assert.Equal(5, ClassPool<PooledThing>.UnusedCount);
        Assert.Same(nodes[11], ClassPool<PooledThing>.Create());
    }

    private sealed class PooledThing : ClassPoolNode
    {
        public string Calls { get; private set; } = "";

        public void Init() => Calls += Calls.Length == 0 ? "init" : " init";

        public void Release() => Calls += " release";
    }
}
