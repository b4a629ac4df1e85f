namespace Engine;

public sealed class Sound : EngineObject { public float Length => throw null!; }
