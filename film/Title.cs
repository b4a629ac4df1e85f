/*
 * Builds the title on a canvas of its own and starts its animation. The logo stays inactive until
 * its parts and the animator's graph are in place; only then is it switched on and "Play" fired.
 */
namespace Film;

/// <summary>The game's name drops in as it does at every start.</summary>
internal static class Title
{
    public static void Drop()
    {
        var screen = new Node("Title");
        screen.Add<Canvas>();
        var logo = new Node("Logo", screen) { Active = false };
        logo.Add<UiRect>();
        var falling = new Node("Falling", logo);
        falling.Add<UiRect>().Place = new(0, 700);
        var title = Assets.BuiltIn<Node>("title")!.Clone(falling);
        title.LocalScale = new(1.6f);
        title.Get<UiRect>()!.Place = new(0, 170);
        var animator = logo.Add<StateAnimator>();
        animator.Graph = Assets.BuiltIn<StateGraph>("allprefabs/logo/states");
        logo.Active = true;
        animator.Fire("Play");
    }
}
