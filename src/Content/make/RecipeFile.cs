/*
 * Loads a recipe by folder and name into whatever type the caller asks for, and turns a missing
 * file or bad JSON into a RecipeException that names the file.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Meridel.Content;

/// <summary>Reads recipes: JSON with remarks. An unknown key is a spelling mistake, so it is refused.</summary>
internal static class RecipeFile
{
    /// <summary>
    /// A constructor parameter without a default must be present: a Piece without Beats is refused,
    /// while a Layer needs only its Wave.
    /// </summary>
    private static readonly JsonSerializerOptions Options = new()
    {
        PropertyNameCaseInsensitive = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectRequiredConstructorParameters = true,
    };

    public static T Read<T>(string folder, string name)
    {
        var file = Path.Combine(folder, $"{name}.json");
        if (!File.Exists(file))
            throw new RecipeException($"there is no recipe {file}");

        try
        {
            var json = File.ReadAllBytes(file);
            TextEncoding.CheckJson(json);
            return JsonSerializer.Deserialize<T>(json, Options)!;
        }
        catch (JsonException e)
        {
            throw new RecipeException($"{file}: {Faults.TextOf(e)}");
        }
    }
}
