namespace Engine;

/// <summary>Work on other threads whose result comes one frame later at the earliest.</summary>
public sealed class Request<T> : IWaitable
{
    public float Progress { get; internal set; }
    public T? Result { get; private set; }
    public string? Error { get; private set; }
    public bool IsDone { get; private set; }
    /// <summary>Main thread only.</summary>
    internal void Finish(T? result, string? error = null)
    {
        Progress = 1;
        Result = result;
        Error = error;
        IsDone = true;
    }
}
