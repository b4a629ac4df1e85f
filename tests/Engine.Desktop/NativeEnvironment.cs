using System.Runtime.InteropServices;

namespace Engine.Desktop.Tests;

/// <summary>Native libraries read the environment of the process; .NET keeps a copy of its own for other programs.</summary>
internal static class NativeEnvironment
{
    public static void Set(string name, string value)
    {
        SetVariable(name, value, 1);
        Environment.SetEnvironmentVariable(name, value);
    }

    [DllImport("libc", EntryPoint = "setenv")]
    private static extern int SetVariable(string name, string value, int replace);
}
