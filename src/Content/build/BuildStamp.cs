using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Meridel.Content;

/// <summary>
/// Tells whether a package is what the present sources would give. The stamp lies beside the package, since it also
/// depends on the program that built it, and the package must not.
/// </summary>
internal sealed class BuildStamp(string packageFolder, Sources sources)
{
    private readonly string _file = $"{Path.TrimEndingDirectorySeparator(packageFolder)}.stamp";
    private readonly string _key = Key(sources);

    /// <summary>The same sources, and every file of the package is still there in its full length.</summary>
    public bool IsCurrent()
    {
        if (!File.Exists(_file))
            return false;

        var lines = File.ReadAllLines(_file);
        return lines.Length > 1 && lines[0] == _key
            && lines.Skip(1).All(line => line.Split('\t') is [var length, var path] && Length(path) == length);
    }

    public void Write(Package package) =>
        File.WriteAllLines(_file, package.Files.Select(path => $"{Length(path)}\t{path}").Prepend(_key));

    private string Length(string path)
    {
        var file = new FileInfo(Path.Combine(packageFolder, path));
        return file.Exists ? file.Length.ToString(CultureInfo.InvariantCulture) : "-";
    }

    private static string Key(Sources sources)
    {
        using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var type in new[] { typeof(Builder), typeof(World), typeof(Game) })
            sum.AppendData(type.Module.ModuleVersionId.ToByteArray());

        foreach (var file in sources.Files)
        {
            sum.AppendData(Encoding.UTF8.GetBytes($"{file.Path}\n{file.Bytes.Length}\n"));
            sum.AppendData(file.Bytes);
        }

        return Convert.ToHexStringLower(sum.GetHashAndReset());
    }
}
