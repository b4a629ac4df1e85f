namespace Engine;

/// <summary>What happens between two keys.</summary>
internal enum KeyBlend
{
    Linear,
    /// <summary>The earlier key holds until the next one.</summary>
    Steps,
    /// <summary>Slow at both keys, as curves without slopes are.</summary>
    Smooth,
}

/// <summary>Vectors and colours use as many of the four numbers as they have, single numbers and switches the first.</summary>
internal readonly record struct ClipKey(float Time, Vector4 Value);

/// <summary>How a clip moves one value.</summary>
/// <param name="Path">Node below the player, "A/B"; "" or "." is the player's own node.</param>
/// <param name="Member">
/// "position", "rotation" (a quaternion), "angles" (degrees) or "scale", all local; else "Type.Member" of a component, or of the "Node".
/// </param>
/// <param name="Keys">At least one, in order of time.</param>
internal sealed record ClipTrack(string Path, string Member, ClipKey[] Keys, KeyBlend Blend = KeyBlend.Linear)
{
    public const string Position = "position", Rotation = "rotation", Angles = "angles", Scale = "scale";

    public bool IsTurn => Member is Rotation or Angles;
}
