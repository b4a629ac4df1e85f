namespace Meridel.Content;

/// <summary>
/// When a load ends, the loading screen lets go of its bundles at once. One that the scene just entered needs as well is
/// then read a second time, unless it stays open for the whole run.
/// </summary>
internal static class LoadingSceneCheck
{
    public static void Run(Sources sources, BundlePlan plan, Project project, Faults warnings)
    {
        if (sources.Find("scenes/loading_scene") is not { } scene)
            return;

        var bundles = plan.Bundles.Select(bundle => bundle.Key).ToList();
        var loading = WithNeeds(plan, [BundlePlan.BundleOf(scene)!]);
        var lasting = WithNeeds(plan, bundles.Intersect(ResourceBundleManager.PersistentBundles));

        // Built-in scenes have copies of their own in the start bundle.
        var builtIn = project.Scenes.Select(name => BundlePlan.BundleOf(sources.Find($"scenes/{name}")!));
        var others = bundles.Except(loading).Except(builtIn).ToList();
        foreach (var bundle in loading.Except(lasting))
        {
            if (others.Find(other => plan.NeedsOf(other!).Contains(bundle)) is { } user)
                warnings.Add(scene, $"shares {bundle} with {user}, and that bundle does not stay open");
        }
    }

    private static HashSet<string> WithNeeds(BundlePlan plan, IEnumerable<string> bundles) =>
        [.. bundles.SelectMany(bundle => plan.NeedsOf(bundle).Append(bundle))];
}
