/*
 * Holds references to the nodes, labels, images and animators of a chest award panel and has no
 * logic of its own. Besides the button and the animator they fall into three groups: the award on
 * display, the sum of all awards, and what comes out of two chests. Single references may be null
 * and arrays start empty, so a reader has to check before use.
 */
namespace Meridel;

/// <summary>Where the script of the award panel finds its elements.</summary>
public sealed class TreasureChestAwardPanelTransforms : Component
{
    public Button? m_btnOperate;
    public Node? m_objAnimatorRoot;
    public StateAnimator? m_Animator;

    // The award on display.
    public Node? m_objDisplayRoot;
    public Node? m_objDiamond;
    public Label? m_txtDiamond;
    public Node? m_objGold;
    public Label? m_txtGold;
    public Node? m_objCardIcon;
    public Label? m_txtCardIcon;
    public Node? m_objSkinRoot;
    public UIImage? m_imgSkinCommander;
    public Label? m_txtSkinCommander;
    public UIImage? m_imgSkinHead;
    public Label? m_txtSkinHead, m_txtLeftAwardCount;
    /// <summary>
    /// A node in spite of its txt prefix; the label is the next field.
    /// </summary>
    public Node? m_txtLeftAwardCount1Obj;
    public Label? m_txtLeftAwardCount1;
    public Node? m_objCardTitleInfo, m_objGetNewCardTips;
    public Label? m_txtCardName;
    public Node? m_ConvertChangeInfo, m_ConvertChangeInfoChild;
    public Label? m_txtCovertChange;
    public Node? m_objChestAnimRoot, m_objLeftAwardRoot;
    public StateAnimator? m_aniLeftAwardRoot;

    // The sum of all awards.
    public Node? m_objStTotalAwardDisplayRoot;
    public UiRect? m_trsStAnchorTopLeft, m_trsStAnchorBottomRight, m_trsStDiamondRoot;
    public Label? m_txtStDiamond;
    public UiRect? m_trsStGoldRoot;
    public Label? m_txtStGold;
    public UiRect? m_trsStSkinRoot;
    public UIImage? m_imgStSkinCommander;
    public Label? m_txtStSkinCommander;
    public UIImage? m_imgStSkinHead;
    public Label? m_txtStSkinHead, m_txtChestBuffTimes;
    /// <summary>
    /// Three separate arrays, whose entries may be null too; nothing here keeps their lengths
    /// equal, so an index that fits one need not fit the others.
    /// </summary>
    public UiRect?[] m_trsStItemCardRoot = [];
    public Node?[] m_objStItemCardIconRoot = [];
    public Label?[] m_txtStItemCardCount = [];

    // What flies out of the chests.
    public Node?[] m_objFxOpenFirstChest = [], m_objFxOpenSecondChest = [];
    public Node? m_objOpenFirstDiamond, m_objOpenSecondDiamond;
    public Node? m_objOpenFirstGold, m_objOpenSecondGold;
    public Node? m_objOpenFirstSkin, m_objOpenSecondSkin;
    /// <summary>
    /// Cards come as arrays, where diamonds, gold and skins have a single node for each chest.
    /// </summary>
    public Node?[] m_objOpenFirstCard = [], m_objOpenSecondCard = [];
}
