namespace Engine;

public enum ConditionTest { IsNot, Is, Above, Below }

/// <summary>Compares a parameter with a number. As it stands it asks whether a switch is on or a trigger was fired.</summary>
public sealed class GraphCondition
{
    public string Name = "";
    public ConditionTest Test;
    public int Value;
}

public sealed class GraphState
{
    public string Name = "";

    /// <summary>None: everything stays as the state before left it.</summary>
    public Clip? Clip;
}

/// <summary>Taken when all conditions hold.</summary>
public sealed class GraphTransition
{
    /// <summary>Empty: from every other state.</summary>
    public string From = "";
    public string To = "";

    /// <summary>Seconds.</summary>
    public float Fade;

    /// <summary>Only when the clip has played through once.</summary>
    public bool AtEnd;
    public GraphCondition[] Conditions = [];
}

/// <summary>States with clips, and the transitions between them. It begins in the first state.</summary>
public sealed class StateGraph : DataAsset
{
    public GraphState[] States = [];

    /// <summary>The first that can be taken is taken.</summary>
    public GraphTransition[] Transitions = [];

    internal GraphState? Find(string name)
    {
        foreach (var state in States)
        {
            if (state.Name == name)
                return state;
        }

        return null;
    }
}
