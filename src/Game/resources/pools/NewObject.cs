namespace Meridel;

/// <summary>What a plain pool recycles.</summary>
public abstract class NewObject
{
    /// <summary>Prepares it for whoever takes it, new or used.</summary>
    public abstract void Init();

    /// <summary>Lets go of everything, so that it holds nothing while it waits.</summary>
    public abstract void Clear();
}
