namespace Meridel;

public enum GUIDE_TYPE { CLICK_UI, CLICK_3D, DIALOG, DRAG_SCREEN, DRAG_UI, MOVE_CAMERA, TIPS, TIPS_BASE, NONE = 20 }

/// <summary>A step of the tutorial. Only its script fills and reads these records.</summary>
public class GuideData
{
    public GUIDE_TYPE _GUIDE_TYPE = GUIDE_TYPE.NONE;

    /// <summary>Seconds before the step, and how long it is shown.</summary>
    public float waitTime, showTime;
    public Vector3 guidePosOffset;
}

/// <summary>Waits for a tap.</summary>
public class ClickData : GuideData
{
    /// <summary>The target is a control, not a thing on the map.</summary>
    public bool is2D = true;
    public string target = "";
    public bool isActionChild;
    public Vector3 guidePos;
    public float distance;
}

/// <summary>A spoken line.</summary>
public sealed class DialogData : GuideData
{
    public string personName = "", personIcon = "";

    /// <summary>What is said.</summary>
    public string meg = "";
    public bool isLeft;
    public string? audioName;
    public bool single;
}

public sealed class DragData : ClickData
{
    public bool editorCardWithGroup;
}

public sealed class MoveCameraData : GuideData
{
    public Vector3 targetPos;
}

public sealed class TipsData : ClickData
{
    public Vector3 showPos;
}

/// <summary>A tip over a base.</summary>
public sealed class TipsBaseData : ClickData
{
    public Vector3 showPos;
    public float heitht;
}
