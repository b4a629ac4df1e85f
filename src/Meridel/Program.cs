using System.Reflection;
using Engine.Desktop;

if (!StartOptions.TryRead(args, out var options, out var problem))
{
    Console.Error.WriteLine(problem);
    Console.Error.WriteLine(StartOptions.Help);
    return 2;
}

try
{
    Assembly[] game = [typeof(Meridel.Game).Assembly];
    World.WarmUp(game);
    using var front = new DesktopFront("Meridel", options.Width, options.Height, options.Data);
    using var world = new World(new WorldOptions(front, game, options.Package, options.Data));
    front.Run(world);
    return 0;
}
catch (Exception e) when (e is InvalidOperationException or IOException or InvalidDataException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
