/*
 * Starts the game from the command line: it reads the options, locks the data folder, then runs
 * the world in a desktop window until that returns. The exit code is 2 for arguments that were not
 * understood, 1 for a failure that is caught here and 0 for a normal end.
 */
using System.Reflection;
using System.Runtime.InteropServices;
using Engine.Desktop;

if (!StartOptions.TryRead(args, out var options, out var problem))
{
    Console.Error.WriteLine(problem);
    Console.Error.WriteLine(StartOptions.Help);
    return 2;
}

try
{
    // Nobody lets go of it: the settings are saved at the very end of the process.
    GCHandle.Alloc(new FolderLock(options.Data));
}
catch (Exception e) when (StoredFile.IsFault(e))
{
    Console.Error.WriteLine($"Meridel is open already, or cannot write to its folder: {e.Message}");
    Console.Error.WriteLine("For a second player, name a folder of his own: --data FOLDER");
    return 1;
}

try
{
    Assembly[] game = [typeof(Meridel.Game).Assembly];
    World.WarmUp(game);
    // Both are disposed in reverse order, so the world goes before the front it was given.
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
