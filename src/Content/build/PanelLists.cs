using System.Text;

namespace Meridel.Content;

/// <summary>Lets scripts preload a whole folder of panels: each has a list of its templates and of those further below.</summary>
internal static class PanelLists
{
    private const string Panels = "allprefabs/ui/", ListFile = "filelist.assets";

    /// <returns>Paths and texts.</returns>
    public static SortedDictionary<string, byte[]> Of(Sources sources, SourceAssets assets)
    {
        var lists = new SortedDictionary<string, byte[]>(StringComparer.Ordinal);
        foreach (var file in sources.Below(Panels))
        {
            if (assets.Get<Node>(file) is null)
                continue;

            var panel = Path.ChangeExtension(file.Asset[Panels.Length..], null);
            for (var end = panel.LastIndexOf('/'); end > 0; end = panel.LastIndexOf('/', end - 1))
            {
                var list = $"{Panels}{panel[..end]}/{ListFile}";
                lists[list] = [.. lists.GetValueOrDefault(list, []), .. Encoding.UTF8.GetBytes(panel + "\r\n")];
            }
        }

        return lists;
    }
}
