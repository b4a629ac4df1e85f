namespace Engine;

public sealed class Font : EngineObject { public bool Has(int character) => throw null!; }
