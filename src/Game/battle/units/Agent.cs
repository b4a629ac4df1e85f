namespace Meridel;

/// <summary>A unit on the battlefield.</summary>
public abstract partial class Agent : LGObject;
