namespace Meridel;

/// <summary>What the game does while the clips of a unit's model play.</summary>
public sealed class AnimExtension : DataAsset
{
    public AnimExtensionData[] ExtensionDataList = [];

    /// <summary>Once, before any unit sees the record.</summary>
    internal void MakeRuntimeObjects()
    {
        foreach (var clip in ExtensionDataList)
        {
            foreach (var e in clip.EventList ?? [])
                e.RuntimeObject = new AnimEventRuntime { AnimEvent = e, AnimName = clip.AnimName };
        }
    }
}

/// <summary>One clip.</summary>
public sealed class AnimExtensionData
{
    public string AnimName = "";
    public float Speed = 1;
    public AnimEvent[]? EventList;
}

public sealed class AnimEvent
{
    [UseAliasName] public AnimEventFireType FireType;
    /// <summary>Frame of the clip.</summary>
    public float FireTime;
    [UseAliasName] public AnimEventType EventType;
    public AnimEventEffectData[]? EffectDataList;
    public string AudioPrefabName = "";
    /// <summary>Sounds to load ahead.</summary>
    public string[]? AudioClipNameArr;
    /// <summary>What the clip hands to the unit. Never stored: made once the record is loaded.</summary>
    public AnimEventRuntime? RuntimeObject;
}

public sealed class AnimEventEffectData
{
    public string EffectPrefabName = "";
    [UseAliasName] public ENUM_SING_PLACE EffectPlace;
    [UseAliasName] public ENUM_ASS_OBJ_TYPE BIsAssType;
    /// <summary>Seconds; -1 lets the effect end by itself.</summary>
    public float EffectTime = -1;
    public Vector3 PosOffset;
    public Vector3 DirOffset;
    /// <summary>An effect that follows the unit ends with the clip.</summary>
    public bool IsDeathFollowAnmi;
}

/// <summary>An event and the clip it belongs to.</summary>
public sealed class AnimEventRuntime : DataAsset
{
    public AnimEvent? AnimEvent;
    public string AnimName = "";
}

public enum AnimEventFireType
{
    [AliasName("On a given frame")] FireOnFrame,
    [AliasName("On enter")] FireOnEnter,
    [AliasName("On exit")] FireOnExit,
}

public enum AnimEventType
{
    [AliasName("Play sound")] PlayAudio = 1,
    [AliasName("Play effect")] PlayEffect,
    [AliasName("Enter the uninterruptible part")] EnterBreakPoint,
    [AliasName("Leave the uninterruptible part")] LeaveBreakPoint,
    [AliasName("Skill release point")] BulletShootPoint,
    [AliasName("Enable shadow")] EnableShadow,
}
