using System.Diagnostics;
using System.Net.Sockets;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Engines;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Meridel.Server;
using Meridel.Server.Scripted;
using Whole.Tests;

namespace Benchmarks;

/// <summary>
/// One server with 200 battles of two scripted players each, on loopback and in real time. They play cards, report their
/// units and targets, and fight to the end. What counts is not the time of the run but
/// the line that it prints: how late key frames arrive. Goal: 99 % within 50 ms.
/// </summary>
[Config(typeof(Once))]
public class ManyRoomsBenchmark
{
    private const int Rooms = 200;
    private const ushort Seconds = 40;
    private const double FrameLength = 33; // ms

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly Samples _delays = new(); // ms
    private PracticeServer _server = null!;
    private Thread _thread = null!;

    [GlobalSetup]
    public void StartServer()
    {
        _server = new PracticeServer(new ServerOptions(RealPackage.Folder) { Data = _folder, Ports = [], Seed = 1, Seconds = Seconds });
        _thread = new Thread(_server.Run);
        _thread.Start();
    }

    [GlobalCleanup]
    public void EndServer()
    {
        _server.Post(_server.End);
        _thread.Join();
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);

        Console.WriteLine($"// {_delays.Count} key frames, late by, ms: {_delays}");
    }

    [Benchmark]
    public void Battles()
    {
        var players = Enumerable.Range(0, 2 * Rooms).Select(_ => new ScriptedPlayer(_server.LoginPort, () => { })).ToList();
        players.ForEach(player => player.Apply(StageType.PastimePVP));
        players.ForEach(player => player.Follow());
        players.ForEach(player => player.Load());

        var fighters = players.ToDictionary(player => player.Battle.Socket, player => new Fighter(player, _delays));
        var answers = new Queue<Action>();
        while (fighters.Count > 0)
        {
            // One thread plays all: listening goes first, or it would measure its own queue.
            List<Socket> ready = [.. fighters.Keys];
            Socket.Select(ready, null, null, TimeSpan.FromSeconds(answers.Count > 0 ? 0 : 10));
            var now = Stopwatch.GetTimestamp();
            foreach (var socket in ready.Where(socket => !fighters[socket].Listen(now, answers)))
                fighters.Remove(socket);

            if (ready.Count == 0 && answers.TryDequeue(out var answer))
                answer();
        }

        players.ForEach(player => player.Dispose());
    }

    private sealed class Once : ManualConfig
    {
        public Once() => AddJob(Job.Dry.WithToolchain(InProcessEmitToolchain.Instance).WithStrategy(RunStrategy.ColdStart));
    }

    // His own clock begins with the start of the fight, as a game's does.
    private sealed class Fighter(ScriptedPlayer player, Samples delays)
    {
        private readonly List<UnitState>[] _armies = [[], []];
        private readonly Queue<AddHandCard> _hand = new();
        private long _start;
        private int _keyFrames;

        /// <summary>False when the battle is over.</summary>
        public bool Listen(long now, Queue<Action> answers)
        {
            player.Battle.Receive();
            var messages = player.Battle.Inbox.ToArray();
            player.Battle.Inbox.Clear();
            if (player.Battle.IsClosed || Array.Exists(messages, message => message.Id == EndCombat.Id))
                return false;

            foreach (var (id, body) in messages)
            {
                if (id == MsgRoomToClient.IdStartCombat)
                    _start = now;
                else if (id == AddHandCard.Id)
                    _hand.Enqueue(AddHandCard.Read(body));
                else if (id == KeyFrame.Id)
                    Take(KeyFrame.Read(body), now, answers);
            }

            return true;
        }

        private void Take(KeyFrame keyFrame, long now, Queue<Action> answers)
        {
            const byte AllFacts = UnitState.HpFlag | UnitState.PositionFlag;

            foreach (var birth in keyFrame.Events.OfType<Birth>().Where(birth => birth.Flags != BirthFlags.CastsSkill))
                _armies[birth.Player].Add(new UnitState(AllFacts, birth.Unit, Hp: 100, X: birth.Place.X, Z: birth.Place.Y));

            if (keyFrame.Number == 0)
                return;

            // Held against the time at which it was due: one that is late has a higher number.
            var due = Math.Min(++_keyFrames * 30 * FrameLength, Seconds * 1000);
            delays.Add(Stopwatch.GetElapsedTime(_start, now).TotalMilliseconds - due);
            answers.Enqueue(Answer);
        }

        private void Answer()
        {
            if (_keyFrames % 2 == 0)
                player.Report([.. _armies[0]], [.. _armies[1]]);

            if (_keyFrames % 8 == 1 && _hand.TryDequeue(out var card))
                player.Play(card, 0, 0);

            for (var i = 0; i < 5; i++)
                player.Battle.Send(UnitTarget.Id, new UnitTarget(player.Player, 2, (byte)(1 - player.Player), 2).Write);
        }
    }
}
