using Engine.Desktop;

if (!StartOptions.TryRead(args, out var options, out var problem))
{
    Console.Error.WriteLine(problem);
    Console.Error.WriteLine(StartOptions.Help);
    return 2;
}

try
{
    using var front = new DesktopFront("Meridel", options.Width, options.Height, options.Data);
    using var world = new World(new WorldOptions(front, [typeof(Meridel.Game).Assembly], options.Package, options.Data));
    front.Run(world);
    return 0;
}
catch (Exception e) when (e is InvalidOperationException or IOException or InvalidDataException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
