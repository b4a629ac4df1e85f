using System.Text.Json;

namespace Meridel.Content;

/// <summary>
/// A model as data. All places are in metres in the model's own space: x right, y up, z forward.
/// </summary>
/// <param name="Base">
/// Another recipe, "parts/soldier", whose bones, shapes and clips this one has too. Its own go before those of the same
/// name.
/// </param>
/// <param name="Scale">Of the whole model.</param>
/// <param name="Bones">Name: [parent, x, y, z], the place relative to the parent's.</param>
/// <param name="Clips">
/// Name: "frames", "loops", "steady" for no pause at each row, and per bone rows of [frame, three angles, offset x y z, scale].
/// "Bones" is the whole toy.
/// </param>
/// <param name="Copies">Other models that become part of this one: a whole wood is then drawn in one go.</param>
internal sealed record ModelRecipe(
    string? Base = null,
    float Scale = 1,
    Dictionary<string, JsonElement[]>? Bones = null,
    ShapeRecipe[]? Shapes = null,
    Dictionary<string, Dictionary<string, JsonElement>>? Clips = null,
    CopyRecipe[]? Copies = null)
{
    /// <param name="users">The recipes that have led here, by their base or a copy.</param>
    public static ModelRecipe Read(string folder, string name, params string[] users)
    {
        if (users.Contains(name))
            throw new RecipeException($"\"{name}\" is a part of itself");

        var own = RecipeFile.Read<ModelRecipe>(folder, name);
        if (own.Base is null)
            return own;

        var common = Read(folder, own.Base, [.. users, name]);
        var clips = Join(common.Clips, own.Clips);
        foreach (var clip in clips.Keys)
            clips[clip] = Join(common.Clips?.GetValueOrDefault(clip), own.Clips?.GetValueOrDefault(clip));

        return new ModelRecipe(
            null,
            own.Scale,
            Join(common.Bones, own.Bones),
            [.. common.Shapes ?? [], .. own.Shapes ?? []],
            clips,
            [.. common.Copies ?? [], .. own.Copies ?? []]);
    }

    private static Dictionary<string, T> Join<T>(Dictionary<string, T>? common, Dictionary<string, T>? own)
    {
        var all = new Dictionary<string, T>(common ?? []);
        foreach (var (name, value) in own ?? [])
            all[name] = value;

        return all;
    }
}

/// <param name="Of">The name of its recipe. Only the shapes are taken, no bones or clips.</param>
/// <param name="Turn">Degrees about the upright axis.</param>
internal sealed record CopyRecipe(string Of, float[] At, float Turn = 0, float Scale = 1);

/// <param name="Form">"box", "cylinder", "ball"; "sheet" and "disc" lie flat.</param>
/// <param name="Size">Width, height, depth.</param>
/// <param name="At">The middle.</param>
/// <param name="Color">A name of the palette; none: the material's picture covers it.</param>
/// <param name="Bone">The bone that moves it.</param>
/// <param name="Top">Width and depth of the upper side as shares of the lower one: 0 makes wedges and cones.</param>
/// <param name="Lean">How far the upper side is shifted in x and z.</param>
/// <param name="Sides">Of a cylinder, ball or disc.</param>
/// <param name="Round">Width of the rounded edges.</param>
/// <param name="Mirror">Add the same on the other side, on the bone with "_L" for "_R".</param>
/// <param name="Material">The file in "materials/" beside the model.</param>
/// <param name="Ring">So many copies, turned about the model's axis.</param>
/// <param name="Node">The mesh that it is part of. Each can be switched off alone.</param>
internal sealed record ShapeRecipe(
    string Form,
    float[] Size,
    float[] At,
    string? Color = null,
    string? Bone = null,
    float[]? Angles = null,
    float[]? Top = null,
    float[]? Lean = null,
    int Sides = 8,
    float Round = 0.02f,
    bool Mirror = false,
    string Material = "toy",
    int Ring = 1,
    string Node = "Model");
