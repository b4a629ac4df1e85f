/*
 * Builds a Clip from the root object of a clip file. ReadClip walks the keys once, in any order,
 * and only collects values, tracks and events; the clip itself is made after the loop, when
 * everything is known. ReadTrack and ReadKeyValue read one track and one key. Values that do not
 * fit are reported through Complain and leave the default standing.
 */
using System.Text.Json;

namespace Engine;

// Clips of the interface; models bring their own.
internal sealed partial class ObjectReader
{
    /// <summary>
    /// "length", "frameRate", "loops"; "tracks" of "node", "member" ("Type.Member", "position", "rotation", "scale"),
    /// "keys" [[time, value], ...] and "blend"; "events" [[time, name, argument], ...].
    /// </summary>
    private Clip? ReadClip(JsonElement root)
    {
        // These stand when a key is missing or unreadable, since Read returns the value passed to
        // it: "frameRate": "fast" brings a complaint and leaves 30.
        var (length, frameRate, loops) = (0f, 30f, false);
        var tracks = new List<ClipTrack>();
        var events = new List<ClipEvent>();
        foreach (var part in root.EnumerateObject())
        {
            var place = Place.Root.At(part.Name);
            switch (part.Name)
            {
                case "length":
                    length = Read(part.Value, length, place);
                    break;
                case "frameRate":
                    frameRate = Read(part.Value, frameRate, place);
                    break;
                case "loops":
                    loops = Read(part.Value, loops, place);
                    break;
                case "tracks":
                    foreach (var (track, at) in Objects(part.Value, place))
                        tracks.Add(ReadTrack(track, at));
                    break;
                case "events":
                    // The third item is optional: [0.5, "Step"] gives a null argument, while a
                    // third item that is no text gives "".
                    foreach (var (row, at) in Rows(part.Value, place, 2, 3))
                        events.Add(
                            new ClipEvent(Read(row[0], 0f, at), Read(row[1], "", at), row.Length < 3 ? null : Read(row[2], "", at)));
                    break;
                case "type":
                    break;
                default:
                    Complain(Place.Root, $"unknown key \"{part.Name}\" in Clip");
                    break;
            }
        }

        // An InvalidDataException from the tracks or from any event costs the whole clip: its
        // message becomes the complaint, and the caller gets null.
        try
        {
            var clip = Clip.FromTracks(Path.GetFileNameWithoutExtension(file), length, frameRate, loops, [.. tracks]);
            foreach (var (time, name, argument) in events)
                clip.AddEvent(time, name, argument);

            return clip;
        }
        catch (InvalidDataException e)
        {
            Complain(Place.Root, e.Message);
            return null;
        }
    }

    private ClipTrack ReadTrack(JsonElement track, Place place)
    {
        var (node, member, blend) = ("", "", KeyBlend.Linear);
        var keys = new List<ClipKey>();
        foreach (var part in track.EnumerateObject())
        {
            var at = place.At(part.Name);
            switch (part.Name)
            {
                case "node":
                    node = Read(part.Value, node, at);
                    break;
                case "member":
                    member = Read(part.Value, member, at);
                    break;
                case "blend":
                    blend = Read(part.Value, blend, at);
                    break;
                case "keys":
                    foreach (var (key, keyPlace) in Rows(part.Value, at, 2, 2))
                        keys.Add(new ClipKey(Read(key[0], 0f, keyPlace), ReadKeyValue(key[1], keyPlace)));
                    break;
                default:
                    Complain(place, $"unknown key \"{part.Name}\" in a track");
                    break;
            }
        }

        return new ClipTrack(node, member, [.. keys], blend);
    }

    // One number, or a list of up to four.
    private Vector4 ReadKeyValue(JsonElement value, Place place)
    {
        // A single number lands in X and the rest stay zero, so 0.5 becomes (0.5, 0, 0, 0).
        if (value.ValueKind != JsonValueKind.Array)
            return new Vector4(Read(value, 0f, place), 0, 0, 0);

        // An unreadable item keeps its slot as 0, so [1, "a", 3] becomes (1, 0, 3, 0).
        var numbers = Read(value, Array.Empty<float>(), place);
        var read = Vector4.Zero;
        for (var i = 0; i < Math.Min(numbers.Length, 4); i++)
            read[i] = numbers[i];

        return read;
    }

    /// <summary>The lists of a list, each with its place.</summary>
    private IEnumerable<(JsonElement[] Items, Place Place)> Rows(JsonElement value, Place place, int shortest, int longest)
    {
        // The default enumerator is empty, so a value that is no list yields no rows.
        var rows = value.ValueKind == JsonValueKind.Array ? value.EnumerateArray() : default;
        var index = 0;
        foreach (var row in rows)
        {
            // Counted before the length check, so that a skipped row still uses up its number and
            // later places match the file.
            var at = place.At(index++);
            var length = row.ValueKind == JsonValueKind.Array ? row.GetArrayLength() : 0;
            if (length >= shortest && length <= longest)
                yield return ([.. row.EnumerateArray()], at);
            else
                Complain(at, $"{Shorten(row)} is no list of {longest}");
        }
    }
}
