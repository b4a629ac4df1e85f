using System.Net.Sockets;
using System.Runtime.InteropServices;
using Meridel.Server;

if (!ServerOptions.TryRead(args, out var options, out var problem))
{
    Console.Error.WriteLine(problem);
    Console.Error.WriteLine(ServerOptions.Help);
    return 2;
}

try
{
    using var server = new PracticeServer(options);
    Console.WriteLine($"ready {server.WebPort} {server.LoginPort} {server.LobbyPort} {server.BattlePort}");
    server.Log.PrintTo(Console.Out);

    // Nobody else's input is read: a service has none, and a terminal would stop a program that reads in the background.
    if (options.EndsWithInput)
    {
        new Thread(() =>
        {
            Console.In.ReadToEnd();
            server.Post(server.EndWhenUnused);
        })
        { IsBackground = true }.Start();
    }

    // The end of the terminal in which a game was started is the end of that game. Others may still use the server.
    using var interrupt = IgnoreWithGame(PosixSignal.SIGINT);
    using var hangUp = IgnoreWithGame(PosixSignal.SIGHUP);
    server.Run();
    return 0;
}
catch (SocketException e) when (e.SocketErrorCode == SocketError.AddressAlreadyInUse)
{
    Console.Error.WriteLine("Another server has the port");
    return 1;
}
catch (Exception e) when (e is IOException or InvalidDataException or SocketException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

PosixSignalRegistration? IgnoreWithGame(PosixSignal signal) =>
    options.EndsWithInput ? PosixSignalRegistration.Create(signal, context => context.Cancel = true) : null;
