/*
 * Runs each benchmark a single time, sorted by base class: those of parts run in the test process,
 * those that start the whole game each in a child process, judged by its exit code.
 */
using System.Diagnostics;
using Benchmarks;

namespace House.Tests;

/// <summary>Starts every benchmark once, so that none rots.</summary>
public class BenchmarkTests
{
    public static TheoryData<string> OfParts => Names(startsTheGame: false);

    public static TheoryData<string> OfTheWholeGame => Names(startsTheGame: true);

    [Theory]
    [MemberData(nameof(OfParts))]
    public void Runs_once(string name) => SingleRun.Of(name);

    [Theory]
    [MemberData(nameof(OfTheWholeGame))]
    public void Runs_once_in_a_process_of_its_own(string name)
    {
        string[] arguments = [typeof(SingleRun).Assembly.Location, SingleRun.Command, name];
        using var run = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardError = true })!;
        // Reading to the end comes before the wait, since a child that fills the pipe would block
        // and never exit. The text becomes the message of a failure.
        var faults = run.StandardError.ReadToEnd();
        run.WaitForExit();

        Assert.True(run.ExitCode == 0, faults);
    }

    private static TheoryData<string> Names(bool startsTheGame) =>
        [.. SingleRun.All.Where(type => type.IsSubclassOf(typeof(WholeGameBenchmark)) == startsTheGame).Select(type => type.Name)];
}
