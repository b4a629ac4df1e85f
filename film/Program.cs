using Benchmarks;
using Engine.Desktop;
using Film;
using Whole.Tests;

// Records the intro movie anew: dotnet run -c Release --project film
// With a folder, it puts there every 15th picture in place of that, small and at once: for whoever works on the screenplay.
const int DraftWidth = 640, DraftStep = 15;
var draft = args.FirstOrDefault();

// Drawn larger than it is shown, which smooths the edges.
var width = draft is null ? Recording.Width * 3 / 2 : DraftWidth;
var height = width * Recording.Height / Recording.Width;
var settings = Directory.CreateTempSubdirectory("meridel-").FullName;
using var screen = new VirtualScreen(width, height);
using var window = new DesktopFront("Film", width, height, settings);
var studio = new StudioFront(window);
using var game = new HeadlessGame(studio);
using var play = new Screenplay(game);
var recording = new Recording(studio);
foreach (var frame in play.Play())
{
    if (draft is null)
        recording.Add();
    else if (frame % DraftStep == 0)
        recording.SavePicture(Path.Combine(Directory.CreateDirectory(draft).FullName, $"{frame:000}.png"));

    window.Show();
}

if (draft is null)
    AtomicFile.Write(Path.Combine(RealPackage.Sources, "startmovie", "movie.mp4"), recording.ToFile());

Directory.Delete(settings, recursive: true);
