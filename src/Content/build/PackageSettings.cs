namespace Meridel.Content;

/// <summary>What the build takes from settings.json.</summary>
/// <param name="Version">Updates are numbered on from it, and the package replaces installed resources that are older.</param>
/// <param name="ShareIcon">Another program reads it, so it lies in the package as a plain file.</param>
internal sealed record PackageSettings(ClientVersion Version, byte[]? PatchList = null, SourceFile? ShareIcon = null)
{
    public static PackageSettings Read(Sources sources, Faults faults)
    {
        if (sources.Find(Builder.SettingsFile) is not { } file)
            return new PackageSettings(new ClientVersion(1, 0, 0));

        using var json = ObjectReader.Parse(file.Bytes);
        var version = new ClientVersion(TextOf("Version") ?? "");
        if (!version.Valid)
            faults.Add(file, "needs a \"Version\" such as \"1.0.0\"");

        byte[]? patchList = null;
        if (TextOf("PatchList") is { } list && TextOf("PatchListKey") is { } key)
            patchList = PatchListFile.Of(list, key);
        else
            faults.Add(file, "needs a \"PatchList\" and a \"PatchListKey\"");

        var iconPath = TextOf("ShareIcon");
        var icon = iconPath is null ? null : sources.Find(iconPath);
        if (iconPath is not null && icon is not { Kind: AssetKind.Picture })
            faults.Add(file, $"there is no picture \"{iconPath}\"");

        return new PackageSettings(version, patchList, icon);

        string? TextOf(string name) => json.RootElement.TryGetProperty(name, out var value) ? value.ToString() : null;
    }
}
