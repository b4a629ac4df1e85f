using System.Diagnostics;
using System.Text;

// The whole game without a window, for tests that need a start of their own:
//   Game.Host PACKAGE-FOLDER DATA-FOLDER [LUA]
// The Lua text runs in every frame once there is a game. Log lines go to the output. The game ends when its input
// does, and so also with the test that started it.
DebugOption.showAllLog = true;
Console.SetError(Console.Out);
using var folder = new FolderLock(args[1]);
using var world = new World(new WorldOptions(new HeadlessFront(), [typeof(Game).Assembly], args[0], args[1]));
if (Scenes.ActiveName.Length == 0)
    new Node("Game").Add<Game>(); // the package has no scene that would

var script = new Lazy<LuaScript?>(() =>
{
    LuaModules.All["host"] = Encoding.UTF8.GetBytes($"function frame() {args.ElementAtOrDefault(2)} end");
    return LuaScript.Create("host");
});
new Thread(() =>
{
    Console.In.ReadToEnd();
    MainThread.Post(App.Quit);
})
{ IsBackground = true }.Start();

var last = Stopwatch.GetTimestamp();
bool goesOn;
do
{
    if (Game.Instance is not null)
        script.Value?.Action("frame");

    Thread.Sleep(1);
    var now = Stopwatch.GetTimestamp();
    goesOn = world.Frame((float)Stopwatch.GetElapsedTime(last, now).TotalSeconds);
    last = now;
}
while (goesOn);
