using Raylib_cs;

namespace Benchmarks;

/// <summary>The least that a program can do to show a picture: "Benchmarks.dll window". It ends with its process.</summary>
internal static class BareWindow
{
    public const string Command = "window";

    public static void Show()
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.None);
        Raylib.InitWindow(1280, 720, "Window");
        while (!Raylib.WindowShouldClose())
        {
            Raylib.BeginDrawing();
            Raylib.ClearBackground(Raylib_cs.Color.SkyBlue);
            Raylib.EndDrawing();
        }
    }
}
