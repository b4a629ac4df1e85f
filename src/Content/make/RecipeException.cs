namespace Meridel.Content;

/// <summary>A recipe asks for something that cannot be made.</summary>
internal sealed class RecipeException(string fault) : Exception(fault);
