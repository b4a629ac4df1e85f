namespace Meridel;

/// <summary>
/// A field for every method that scripts can replace, named by its key. The build adds them, and to
/// the head of each method a test of its field.
/// </summary>
[NoOverrides]
internal static class OverrideSlots;
