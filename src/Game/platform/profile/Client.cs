namespace Meridel;

/// <summary>The signed-in player. The scripts fill it from the lobby server's messages and hear of changes through its hooks.</summary>
public sealed class Client
{
    // Scripts add their own to them, or put their own in their place. They are called after every store, changed or not.
    public Action ChangeGoldHandler = () => { };
    public Action ChangeDiamondHandler = () => { };
    public Action ChangeHonorHandler = () => { };
    public Action ChangeExpHandler = () => { };
    public Action ChangeLevelHandler = () => { };
    public Action ChangeMedalHandler = () => { };

    private Client() { }

    /// <summary>The same one for the whole run, whoever signs in.</summary>
    public static Client Instance { get; } = new();

    /// <summary>-1 while nobody is signed in.</summary>
    public int GlobalId { get; set; } = -1;

    public int UserId { get; set; } = -1;

    /// <summary>
    /// Each server numbers its players from 1, so those of others than the first one have their folders below its name.
    /// Empty at the first one.
    /// </summary>
    public string Server { get; set; } = "";

    public string Name { get; set; } = "";

    /// <summary>The player's data have arrived.</summary>
    public bool IsInited { get; set; }

    /// <summary>What the lobby allows this account; nothing when a connection to it comes up.</summary>
    public int Rights { get; set; }

    public int Level
    {
        get;
        set
        {
            field = value;
            ChangeLevelHandler();
        }
    } = 1;

    public long Exp
    {
        get;
        set
        {
            field = value;
            ChangeExpHandler();
        }
    }

    public long Gold
    {
        get;
        set
        {
            field = value;
            ChangeGoldHandler();
        }
    }

    public long Diamond
    {
        get;
        set
        {
            field = value;
            ChangeDiamondHandler();
        }
    }

    public long Honor
    {
        get;
        set
        {
            field = value;
            ChangeHonorHandler();
        }
    }

    public long Medal
    {
        get;
        set
        {
            field = value;
            ChangeMedalHandler();
        }
    }

    public CardData CardData { get; } = new();

    /// <summary>The bag for what is picked up in battles.</summary>
    public PanelData PanelData { get; } = new();

    /// <summary>Starts the player's possessions afresh; their data follow from the server.</summary>
    public void Initialize()
    {
        PanelData.InitItemPanel();
        CardData.Initialize();
    }

    // A negative value spends.
    public void ChangeGold(long value) => Gold += value;
    public void ChangeDiamond(long value) => Diamond += value;
    public void ChangeHonor(long value) => Honor += value;
    public void ChangeMedal(long value) => Medal += value;
}
