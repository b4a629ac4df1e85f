using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>What is known of the machine. What the system does not tell is empty or 0.</summary>
public static partial class Device
{
    private const string IdSetting = "DeviceId";

    static Device() => (Language, Region) = ReadLocale(SystemLocale());

    /// <summary>
    /// Always the same for this player's data on this machine, different for each data folder, and of no use elsewhere.
    /// </summary>
    public static string Id =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(MachineSecret() + App.DataFolder)).AsSpan(0, 16));

    public static readonly string Name = Environment.MachineName;

    public static readonly string Model = FirstLine("/sys/class/dmi/id/product_name") ?? RuntimeInformation.OSDescription;

    public static readonly string Kind = "Desktop";

    public static readonly string Processor =
        FirstLine("/proc/cpuinfo", "model name")
        ?? Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER")
        ?? RuntimeInformation.ProcessArchitecture.ToString();

    /// <summary>Two letters, such as "zh"; "en" when the system names none.</summary>
    public static readonly string Language;

    /// <summary>Two letters, such as "TW", or empty.</summary>
    public static readonly string Region;

    public static string GpuName => App.Front?.Gpu.Name ?? "";

    public static string GpuVersion => App.Front?.Gpu.Version ?? "";

    public static readonly int MemoryMb = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public static readonly int GpuMemoryMb =
        long.TryParse(FirstLine("/sys/class/drm/card0/device/mem_info_vram_total"), out var bytes) ? (int)(bytes >> 20) : 0;

    /// <summary>Ten times the shader model: 40 is what every card with OpenGL 3.3 has.</summary>
    public static readonly int ShaderLevel = 40;

    public static ScreenTurn Turn => App.ScreenSize.X < App.ScreenSize.Y ? ScreenTurn.Portrait : ScreenTurn.LandscapeLeft;

    /// <summary>Takes "zh_TW.UTF-8" and "zh-Hant-TW" apart.</summary>
    internal static (string Language, string Region) ReadLocale(string locale)
    {
        var parts = locale.Split('.', '@')[0].Split('_', '-');
        return parts[0].Length is 2 or 3
            ? (parts[0].ToLowerInvariant(), parts[^1].Length == 2 && parts.Length > 1 ? parts[^1].ToUpperInvariant() : "")
            : ("en", "");
    }

    private static string SystemLocale()
    {
        if (OperatingSystem.IsWindows())
        {
            var name = new char[85];
            var length = GetUserDefaultLocaleName(name, name.Length);
            return new string(name, 0, Math.Max(length - 1, 0));
        }

        // The first of these that is set counts, as for every program.
        foreach (var variable in (ReadOnlySpan<string>)["LC_ALL", "LC_MESSAGES", "LANG"])
        {
            if (Environment.GetEnvironmentVariable(variable) is { Length: > 0 } locale)
                return locale;
        }

        return "";
    }

    /// <summary>A number made with the system's installation, else one of our own.</summary>
    private static string MachineSecret()
    {
        if (FirstLine("/etc/machine-id") is { } number)
            return number;

        if (!Settings.Has(IdSetting))
        {
            Settings.Set(IdSetting, Guid.NewGuid().ToString("N"));
            Settings.Save();
        }

        return Settings.Get(IdSetting, "");
    }

    /// <summary>The first line of a system file, or the value of the first one that starts with a word.</summary>
    private static string? FirstLine(string file, string start = "")
    {
        try
        {
            foreach (var line in File.ReadLines(file))
            {
                if (line.StartsWith(start, StringComparison.Ordinal))
                    return line[(start.Length == 0 ? 0 : line.IndexOf(':') + 1)..].Trim();
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Other systems do not have the file.
        }

        return null;
    }

    [LibraryImport("kernel32.dll", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int GetUserDefaultLocaleName([Out] char[] name, int size);
}
