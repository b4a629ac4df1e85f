using System.Diagnostics;

namespace Meridel;

public interface ClassPoolNode
{
    /// <summary>Called whenever the object is handed out.</summary>
    void Init();

    /// <summary>Lets go of all that it refers to.</summary>
    void Release();
}

/// <summary>Spare objects of one class, the longest unused first. Any thread may take and return them.</summary>
public static class ClassPool<T> where T : class, ClassPoolNode, new()
{
    private static readonly Queue<T> m_Pool = new();

    public static Queue<T> Pool => m_Pool;

    /// <summary>How many were ever made.</summary>
    public static int AllocatedCount { get; private set; }
    public static int UnusedCount => m_Pool.Count;
    public static int UsedCount => AllocatedCount - UnusedCount;

    /// <summary>What Shrink aims at; nothing else is limited by it.</summary>
    public static int Capacity { get; set; } = 50;

    public static T Create()
    {
        lock (m_Pool)
        {
            if (!m_Pool.TryDequeue(out var node))
            {
                node = new T();
                AllocatedCount++;
            }

            node.Init();
            return node;
        }
    }

    public static void Delete(T? node)
    {
        if (node is null)
            return;

        lock (m_Pool)
        {
            Debug.Assert(!m_Pool.Contains(node), $"{typeof(T).Name} returned twice");
            node.Release();
            m_Pool.Enqueue(node);
        }
    }

    public static void Clear()
    {
        lock (m_Pool)
            m_Pool.Clear();
    }

    /// <summary>Drops as many spare objects as were made beyond the capacity.</summary>
    public static void Shrink()
    {
        lock (m_Pool)
        {
            for (var excess = AllocatedCount - Capacity; excess > 0 && m_Pool.Count > 0; excess--)
                m_Pool.Dequeue();
        }
    }

    public static string Report() =>
        $"ClassPool<{typeof(T).FullName}>: Allocated: {AllocatedCount}, Used: {UsedCount}, Unused: {UnusedCount}.";
}
