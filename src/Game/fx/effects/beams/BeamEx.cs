namespace Meridel;

/// <summary>A beam from this node to a unit, or as far as its ray reaches. Its node has the line that shows it.</summary>
public sealed class BeamEx : Component, IEveryFrame
{
    public const string MAIN_TEX_NAME = "_MainTex";

    private const float Unit = 10;                        // metres that repeats and wobbles are counted over
    private const float MuzzleAhead = 0.1f, ImpactBefore = 0.5f; // metres
    private const float ShortestStep = 0.00001f;

    private static readonly int MainTexture = Shader.Id(MAIN_TEX_NAME);

    public enum Releationship { Allied, Opposed, Both }

    /// <summary>Whom the ray meets, seen from the beam's layer.</summary>
    public Releationship RaycastRelationship = Releationship.Both;
    /// <summary>Casts its ray when it appears, not in every frame.</summary>
    public bool OneShot;
    public float MaxBeamLength = 50;

    public Texture?[] BeamFrames = [];
    /// <summary>Seconds that a frame shows.</summary>
    public float FrameStep = 0.5f;
    public bool RandomFirstFrame, FrameLoop = true, KeepLastFrameIfNotLoop;

    /// <summary>Repeats the texture so often in 10 m, and scrolls it so fast.</summary>
    public bool AnimateUV = true;
    public float beamScale = 0.5f, UVTime = -6;

    /// <summary>Wobbles at so many points in 10 m, so far and so often.</summary>
    public bool Oscillate;
    public int OscillatePoints;
    public float OscillateAmplitude = 0.3f, OscillateTime = 0.05f;

    /// <summary>Carried to the end and to the start of the beam.</summary>
    public Node? rayImpact, rayMuzzle;

    private LineDrawable? _lineRenderer;
    private Agent? _targetAgent;
    private Texture? _defaultTexture;
    private int _playerLayer = -1, _monsterLayer = -1, _startFrame, _frameNo;
    private bool _startHasRun, _animateFrame;
    private float _beamLength, _initialBeamOffset, _framesStepTimer, _oscillateStepTimer;
    private float _time; // the engine's, but for the pauses of the battle

    private Material? Material => _lineRenderer?.Own;

    protected override void OnCreated()
    {
        _playerLayer = Layers.Number(Agent.LAYER_NAME_PLAYER);
        _monsterLayer = Layers.Number(Agent.LAYER_NAME_MONSTER);
        _lineRenderer = Node.Get<LineDrawable>();
        if (!FrameLoop && !KeepLastFrameIfNotLoop)
            _defaultTexture = Material?.MainTexture;

        Oscillate &= OscillatePoints > 0;
        FrameStep = FrameStep < 0 ? ShortestStep : FrameStep;
        OscillateTime = OscillateTime < 0 ? ShortestStep : OscillateTime;
        _initialBeamOffset = Random.Shared.NextSingle() * 5;
    }

    protected override void OnStarted()
    {
        _startHasRun = true;
        OnSpawned();
    }

    protected override void OnEnabled()
    {
        if (_startHasRun)
            OnSpawned();
    }

    protected override void OnDisabled() => OnDespawned();

    public void SetAgentTarget(Agent? cTarget) => _targetAgent = cTarget;

    public void ClearAgentTarget() => _targetAgent = null;

    public void OnSpawned()
    {
        if (Node.Parent is { } parent)
            Node.Layer = parent.Layer;

        _animateFrame = BeamFrames.Length > 0;
        _startFrame = RandomFirstFrame ? Random.Shared.Next(BeamFrames.Length) : 0;
        _frameNo = 0;
        _framesStepTimer = _oscillateStepTimer = _time;
        if (_animateFrame)
            OnFrameStep();

        if (!UpdateLengthByAgentTarget() && OneShot)
            Raycast();

        if (Oscillate)
            OnOscillateStep();
    }

    public void OnDespawned() => _frameNo = 0;

    public void EveryFrame()
    {
        if (BattleStopwatch.IsPaused)
            return;

        _time += Clock.Delta;
        if (_animateFrame && IsDue(ref _framesStepTimer, FrameStep))
            OnFrameStep();

        ScrollTexture();
        if (!UpdateLengthByAgentTarget() && !OneShot)
            Raycast();

        if (Oscillate && IsDue(ref _oscillateStepTimer, OscillateTime))
            OnOscillateStep();
    }

    public void OnFrameStep()
    {
        if (BeamFrames.Length > 0 && (FrameLoop || _frameNo < BeamFrames.Length))
        {
            Material?.MainTexture = BeamFrames[(_startFrame + _frameNo++) % BeamFrames.Length];
            return;
        }

        _animateFrame = false;
        if (!KeepLastFrameIfNotLoop && _defaultTexture is not null)
            Material?.MainTexture = _defaultTexture;
    }

    /// <summary>False when the ray has to decide. In the running game a beam without a target keeps its shape.</summary>
    public bool UpdateLengthByAgentTarget()
    {
        if (_targetAgent.OrNull() is not { } target)
            return Game.Instance is { IsValid: true };

        var point = (target.HitPosObj.OrNull() ?? target.Node).Position;
        var length = Vector3.Distance(Node.Position, point);
        Stretch(length, Node.ToLocal(point), Oscillate ? Node.ToWorld(new Vector3(0, 0, length)) : point);
        return true;
    }

    public void Raycast()
    {
        var (start, way) = (Node.Position, Node.Forward);
        var isHit = Space.CastRay(new Ray(start, way), out var hit, MaxBeamLength, LayersToHit());
        var length = isHit ? hit.Distance : MaxBeamLength;
        Stretch(length, new Vector3(0, 0, length), start + way * (isHit ? length - ImpactBefore : length));
    }

    public void OnOscillateStep()
    {
        if (_lineRenderer is not { } line)
            return;

        var last = Math.Max((int)(_beamLength / Unit * OscillatePoints), 2) - 1;
        line.PointCount = last + 1;
        line.SetPoint(0, Vector3.Zero);
        for (var i = 1; i < last; i++)
            line.SetPoint(i, new Vector3(GetRandomNoise(), GetRandomNoise(), i * _beamLength / last));

        line.SetPoint(last, new Vector3(0, 0, _beamLength));
    }

    public float GetRandomNoise() => (Random.Shared.NextSingle() * 2 - 1) * OscillateAmplitude;

    private bool IsDue(ref float last, float interval)
    {
        if (_time < last + interval)
            return false;

        last = _time;
        return true;
    }

    private int LayersToHit()
    {
        var own = Node.Layer;
        return RaycastRelationship switch
        {
            Releationship.Both => 1 << _playerLayer | 1 << _monsterLayer,
            Releationship.Opposed when own == _playerLayer => 1 << _monsterLayer,
            Releationship.Opposed when own == _monsterLayer => 1 << _playerLayer,
            _ => 1 << own,
        };
    }

    /// <param name="end">Of a straight line, seen from this node.</param>
    private void Stretch(float length, Vector3 end, Vector3 impact)
    {
        _beamLength = length;
        if (!Oscillate)
            _lineRenderer?.SetPoint(1, end);

        rayImpact?.Position = impact;
        rayMuzzle?.Position = Node.Position + Node.Forward * MuzzleAhead;
        ScrollTexture();
    }

    private void ScrollTexture()
    {
        if (AnimateUV)
            Material?.SetArea(MainTexture, new(_beamLength * beamScale / Unit, 1), new(_time * UVTime + _initialBeamOffset, 0));
    }
}
