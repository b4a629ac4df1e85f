using System.Collections;

namespace Meridel;

/// <summary>An item that a script has dropped on the battlefield. The local player's units pick it up by touching it.</summary>
public class SpdItem : TsObject, IContacts
{
    /// <summary>Its row, for the scripts.</summary>
    public SPDItemData? ItemData { get; set; }

    // Its node stays to the end of the frame, and two units may touch it in one step.
    private bool _isGone;

    /// <summary>Seconds of battle time. Each setting begins a countdown; the first that runs out takes the item away.</summary>
    public float LiftTime
    {
        get;
        set
        {
            field = value;
            Run(CountDown(TsTime.time + value));
        }
    }

    public override TsAIType GetAIType() => TsAIType.CAIInvaild;

    public override TsObjType GetObjectType() => TsObjType.CtItem;

    public void OnRelease()
    {
        if (_isGone)
            return;

        _isGone = true;
        StopRoutines();
        NewPool.SpdItem?.Release(Node);
    }

    void IContacts.ContactBegan(Volume other)
    {
        if (_isGone || other.Node.Tag != CGameObjectTag.TagPlayer)
            return;

        // What does not fit into the bag is lost.
        ItemPanelMng.PutItemInBag(ExcelId, 1, ItemPanelType.ItemPanelPack);
        OnRelease();
    }

    void IContacts.ContactStayed(Volume other) { }

    void IContacts.ContactEnded(Volume other) { }

    protected override void OnEnabled() => _isGone = false;

    private IEnumerator CountDown(float end)
    {
        while (TsTime.time < end)
            yield return Wait.FrameEnd;

        OnRelease();
    }
}
