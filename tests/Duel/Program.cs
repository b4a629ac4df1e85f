using Duel;

// Fights battles of two whole games through the real server, as fast as the machine can, and compares them on every step.
// Ends with the number of battles that were not the same.
var options = Options.Parse(args);
using var arena = new Arena(options);
var reports = Enumerable.Range(options.First, options.Battles).Select(arena.Fight).ToList();
var failed = reports.Count(report => !report.IsSound);
Console.WriteLine(FormattableString.Invariant(
    $"{reports.Count - failed} of {reports.Count} battles equal; longest standstill {reports.Max(report => report.LongestStand):0.00} s"));
return failed;
