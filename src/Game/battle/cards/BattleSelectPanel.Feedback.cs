/*
 * Turns the selected card's effect type and range into a coloured marker and a set of lit units.
 * TakeCard loads both values on selection and ForgetCard resets them. The touch handlers and
 * RenewFeedback call FindPoint first, since it sets the createPosition that the marker and the
 * unit queries read. CheckSelectColor then sizes and colours a shape, and DisplaySelectedState
 * relights the units, which stay in _targetList until their look is restored. The marker arrives
 * from the pool by callback, so the shapes are empty until then; ReturnMarker gives it back.
 */
namespace Meridel;

// What the player sees of a card before he lets it go: the marker under the pointer, and the units that it would touch.
public sealed partial class BattleSelectPanel
{
    // The column EffectType of a card. Below 4 it says who is lit up within the range, and how.
    private const int Troops = -1, HelpsFriends = 0, HarmsFoes = 1, HelpsAll = 2, HarmsAll = 3;
    /// <summary>
    /// From 4 on the value has a shape of its own in IndicatorOf. Building lights up nobody; Mines
    /// and Strip light up foes.
    /// </summary>
    private const int Building = 4, Mines = 5, Strip = 6;

    private const string MarkerTemplate = "Create_Obj_Projcetor_Prefab";
    private const float ScalePerMetre = 0.125f; // the marker's discs have a radius of 8
    private const float StripDepth = 0.9f;      // as a scale
    private const float LeastRange = 0.1f;
    private const float LightInterval = 0.3f;   // seconds

    private static readonly Vector3[] MinePlaces = [new(-3.5f, 0, 0), new(3.5f, 0, 0), new(0, 0, -3.5f), new(0, 0, 3.5f)];

    /// <summary>
    /// Holds the units whose shader was changed. Empty it through PutOutLights, or they stay lit.
    /// </summary>
    private readonly List<Agent> _targetList = new(64); // lit up
    private readonly List<Agent> _nearMine = [];
    private Node? m_SeleceEffectProjcetor;
    private Indicator _army, _building, _mines, _strip, _effect;
    private float _lastUpdateShaderTime;
    /// <summary>
    /// Lets RenewFeedback relight the units at intervals. Touching down or moving sets it,
    /// RebackSelectedState clears it.
    /// </summary>
    private bool _isStartDisplayState;
    private float _fEffectRange;
    private int _nEffectType = Troops;

    /// <summary>The marker's height above the ground.</summary>
    public float m_yOffset = 0.2f;

    /// <summary>For scripts.</summary>
    public Shader? EmissionShader, EmissionBumpedShader, NormalShader, NormalBumpedShader;

    /// <summary>
    /// Called back by the pool for the build that OnStarted asked for, possibly after this panel is
    /// destroyed.
    /// </summary>
    public void OnCreateProjcetor(EngineObject? partObj, object? paraObj, LGObject? _In_LgObject)
    {
        if (partObj is not Node marker)
            return;

        // Stored before the check below, because ReturnMarker releases what this field holds.
        m_SeleceEffectProjcetor = marker;
        if (!this.Exists())
        {
            ReturnMarker(); // the battle was over sooner
            return;
        }

        HideMarker();
        _army = Indicator.Of(marker, "Obj_Army_");
        _building = Indicator.Of(marker, "Create_Building_");
        _mines = Indicator.Of(marker, "Obj_DiLei_");
        _strip = Indicator.Of(marker, "Obj_DianWang_");
        _effect = Indicator.Of(marker, "Obj_Effect_");
    }

    public Node? SelectEffectByEffectType(bool isRed, int effectType)
    {
        var indicator = IndicatorOf(effectType);
        return isRed ? indicator.Red : indicator.Green;
    }

    /// <summary>Sizes and colours the marker. True: green, the card may be dropped here.</summary>
    public bool CheckSelectColor(Vector3 pos, int layerMask)
    {
        var indicator = IndicatorOf(_nEffectType);
        // Also the way out while the marker has not arrived, when both nodes are still null.
        if (!indicator.Red.Exists() || !indicator.Green.Exists())
            return false;

        if (LocalPlayer is not { } player || !player.HasSelectedHandCard())
        {
            indicator.Hide();
            _army.Hide();
            return false;
        }

        // Stricter than the drop itself: a unit card 0.5 beyond the line shows red, yet with an
        // extendDistance of 1 FindPlace moves it back onto the line.
        var isAllowed = layerMask != m_lineLayer && DepthBehindFrontLine(player, pos.Z) > 0;
        var hasRange = _nEffectType != Troops && _fEffectRange > LeastRange;
        // A range of 4 gives a scale of 0.5, and so a disc of radius 4. Without a range the disc
        // has a radius of 1 metre.
        var size = hasRange ? _fEffectRange * ScalePerMetre : ScalePerMetre;
        indicator.Show(isAllowed, new Vector3(size, 1, _nEffectType == Strip ? StripDepth : size));
        // A building shows the troops' shape as well, at its fixed size of 1 metre.
        if (_nEffectType == Building)
            _army.Show(isAllowed, new Vector3(ScalePerMetre, 1, ScalePerMetre));

        return isAllowed;
    }

    /// <summary>Lights up the units that the card would touch at the last point found.</summary>
    public void DisplaySelectedState()
    {
        if (_fEffectRange < LeastRange || _nEffectType is Building or < 0 || Room.Current is not { } room)
            return;

        // Restarts the interval that RenewFeedback waits for, even if there is no player to light
        // units for.
        _lastUpdateShaderTime = Clock.SceneTime;
        if (room.LocalPlayer is not { } player)
            return;

        // Must come before the search: it restores units that have left the range and hands
        // FindTargets an empty list.
        PutOutLights();
        FindTargets(player.Camp);
        foreach (var unit in _targetList)
            unit.OrNull()?.ChangeSelectShader(_nEffectType is HelpsFriends or HelpsAll);
    }

    /// <summary>
    /// Runs on release, and in each frame in which no selected card is being moved. The zeroed time
    /// lets the next card light its units without waiting out the interval.
    /// </summary>
    public void RebackSelectedState()
    {
        _lastUpdateShaderTime = 0;
        _isStartDisplayState = false;
        PutOutLights();
    }

    /// <summary>The units on the four mines around a point, whatever the range. One that stands on two is there twice.</summary>
    public void QueryLandmine(
        Vector3 vSrcPos, float fFindRange, CampType selfCamp, RelationType findRelationType, List<Agent> result)
    {
        const float MineRadius = 0.73f;
        result.Clear();
        foreach (var place in MinePlaces)
        {
            // Emptied for each mine, so that the units of the one before are not copied again.
            _nearMine.Clear();
            AgentManager.Instance.QueryAgentByCollider(vSrcPos + place, MineRadius, selfCamp, findRelationType, _nearMine);
            result.AddRange(_nearMine);
        }
    }

    private void FindShaders()
    {
        EmissionShader = ResourceShaderManager.Instance.Find("Custom/UnlitEmission");
        EmissionBumpedShader = ResourceShaderManager.Instance.Find("Custom/BumpedSpecularEmission");
        NormalShader = NormalBumpedShader = ResourceShaderManager.Instance.Find("Toon/Basic");
    }

    private void TakeCard(RoomCard? card)
    {
        if (card is null)
            return;

        // The range of the card's tech replaces that of the table and is not added to it: 5 from
        // the tech and 3 from the table give 5.
        _fEffectRange = TableTool.GetTechnoCardData(card.TechId)?.RangeModify ?? card.TableData?.EffectRange ?? 0;
        _nEffectType = card.TableData?.EffectType ?? Troops;
        HideMarker(); // it may still show the card that was held before
    }

    /// <summary>
    /// With these values DisplaySelectedState returns at once, and CardTouchDown does not start the
    /// relighting.
    /// </summary>
    private void ForgetCard()
    {
        _fEffectRange = 0;
        _nEffectType = Troops;
    }

    /// <summary>
    /// The types 0 to 3 share the effect shape, as does any value not listed.
    /// </summary>
    private Indicator IndicatorOf(int effectType) => effectType switch
    {
        Troops => _army,
        Building => _building,
        Mines => _mines,
        Strip => _strip,
        _ => _effect,
    };

    /// <summary>
    /// Shows the marker in red too, so the result of CheckSelectColor is not needed. createPosition
    /// must already hold the point found on this layer.
    /// </summary>
    private void ShowMarker(int layer)
    {
        CheckSelectColor(createPosition, layer);
        m_SeleceEffectProjcetor?.Position = createPosition + new Vector3(0, m_yOffset, 0);
        m_SeleceEffectProjcetor?.Active = true;
    }

    private void HideMarker() => PoolUtils.SetActive(m_SeleceEffectProjcetor, false);

    /// <summary>
    /// Forgets the marker after releasing it, so that a second call cannot release it again.
    /// </summary>
    private void ReturnMarker()
    {
        if (m_SeleceEffectProjcetor.Exists())
            NewPool.Particle?.Release(m_SeleceEffectProjcetor);

        m_SeleceEffectProjcetor = null;
    }

    /// <summary>The front line and the units move on under a pointer that rests.</summary>
    private void RenewFeedback()
    {
        // Off the map or over the interface, the marker and the lights stay as they were.
        if (!FindPoint(out var layer))
            return;

        CheckSelectColor(createPosition, layer);
        // Colour is renewed in each frame, but the search for units waits: lit at 10.0, they are
        // looked for again only after 10.3.
        if (_isStartDisplayState && Clock.SceneTime - _lastUpdateShaderTime > LightInterval)
            DisplaySelectedState();
    }

    /// <summary>
    /// Expects _targetList to be empty. Troops and Building have no case, as DisplaySelectedState
    /// turns them away.
    /// </summary>
    private void FindTargets(CampType camp)
    {
        var units = AgentManager.Instance;
        switch (_nEffectType)
        {
            case HelpsFriends:
                units.QueryAgentByCollider(createPosition, _fEffectRange, camp, RelationType.Allied, _targetList);
                break;

            case HarmsFoes:
                units.QueryAgentByCollider(createPosition, _fEffectRange, camp, RelationType.Opposed, _targetList);
                break;

            // Both search alike; they differ only in the look that DisplaySelectedState gives the
            // units.
            case HelpsAll or HarmsAll:
                units.QueryAgentByCollider(createPosition, _fEffectRange, camp, RelationType.Neutral, _targetList);
                break;

            case Mines:
                QueryLandmine(createPosition, _fEffectRange, camp, RelationType.Opposed, _targetList);
                break;

            case Strip:
                units.QueryAgentByCollider(createPosition, _fEffectRange / 2, 0.5f, camp, RelationType.Opposed, _targetList);
                break;
        }
    }

    private void PutOutLights()
    {
        // A unit may have been destroyed since it was lit, hence OrNull.
        foreach (var unit in _targetList)
            unit.OrNull()?.RebackSelectShader();

        _targetList.Clear();
    }

    /// <summary>One shape of the marker, in its two colours.</summary>
    private readonly record struct Indicator(Node? Red, Node? Green)
    {
        /// <summary>
        /// A child that is not found leaves its colour null, and CheckSelectColor then gives up on
        /// the shape.
        /// </summary>
        public static Indicator Of(Node marker, string name) => new(marker.Find(name + "Red"), marker.Find(name + "Green"));

        public void Show(bool isAllowed, Vector3 scale)
        {
            // Both colours are scaled, though one is shown, so that they match in size when the
            // colour flips.
            Red?.LocalScale = scale;
            Green?.LocalScale = scale;
            PoolUtils.SetActive(Red, !isAllowed);
            PoolUtils.SetActive(Green, isAllowed);
        }

        public void Hide()
        {
            PoolUtils.SetActive(Red, false);
            PoolUtils.SetActive(Green, false);
        }
    }
}
