namespace Play.Tests;

/// <summary>A part of the screen, from its upper left corner.</summary>
internal readonly record struct Area(int X, int Y, int Width, int Height);
