/*
 * Checks and takes apart a binary glTF file, then hands out its JSON and its packed numbers. The
 * constructor walks the chunks and keeps the JSON as a tree and the binary chunk as a slice of the
 * caller's bytes, so those bytes must stay unchanged while this is in use. Numbers goes from an
 * accessor to its buffer view by way of Item and turns what lies there into floats. Damage shows
 * as InvalidDataException, or as what JSON and array lookups throw, which ModelReader translates.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Engine;

/// <summary>
/// A binary glTF file: a JSON text, and a block of bytes with the numbers that it tells about. A general library would
/// take a sixth of a second for the first model of a run.
/// </summary>
internal sealed class GltfFile
{
    private const uint Magic = 0x46546C67, Version = 2, JsonChunk = 0x4E4F534A, BinaryChunk = 0x004E4942;

    private readonly ReadOnlyMemory<byte> _numbers;

    // Finding the last item of a JSON list means walking over all of it.
    private readonly Dictionary<string, JsonElement[]> _lists = [];

    public GltfFile(ReadOnlyMemory<byte> file)
    {
        if (file.Length < 12 || Read(file, 0) != Magic || Read(file, 4) != Version)
            throw new InvalidDataException("no binary glTF 2 file");

        ReadOnlyMemory<byte> text = default;
        // After 12 bytes of header, a chunk is 4 bytes of length, 4 of kind, then its data. Other
        // kinds are stepped over.
        for (var at = 12; at < file.Length;)
        {
            // The unsigned length and the int are compared as long, so a length beyond
            // int.MaxValue is refused here, before the cast below could make it negative.
            if (file.Length - at < 8 || Read(file, at) > file.Length - at - 8)
                throw new InvalidDataException("cut off");

            var chunk = file.Slice(at + 8, (int)Read(file, at));
            var kind = Read(file, at + 4);
            if (kind == JsonChunk)
                text = chunk;
            else if (kind == BinaryChunk)
                _numbers = chunk;

            at += 8 + chunk.Length;
        }

        Root = JsonDocument.Parse(text).RootElement;
    }

    public JsonElement Root { get; }

    public JsonElement Item(string list, int index)
    {
        if (!_lists.TryGetValue(list, out var items))
            _lists.Add(list, items = [.. Root.GetProperty(list).EnumerateArray()]);

        return items[index];
    }

    /// <summary>All numbers of an accessor in a row, so many for each element.</summary>
    public float[] Numbers(JsonElement accessorIndex, int perElement)
    {
        var accessor = Item("accessors", accessorIndex.GetInt32());
        var view = Item("bufferViews", accessor.GetProperty("bufferView").GetInt32());
        var kind = accessor.GetProperty("componentType").GetInt32();
        var size = kind switch
        {
            5120 or 5121 => 1,
            5122 or 5123 => 2,
            5125 or 5126 => 4,
            _ => throw new InvalidDataException($"numbers of kind {kind}"),
        };
        if (accessor.TryGetProperty("sparse", out _) || accessor.GetProperty("type").GetString() != TypeOf(perElement))
            throw new InvalidDataException($"accessor {accessorIndex} has another form than expected");

        long count = accessor.GetProperty("count").GetInt32();
        long start = Number(view, "byteOffset", 0) + Number(accessor, "byteOffset", 0);
        long step = Number(view, "byteStride", size * perElement);
        // The last element needs only its own size, not a whole stride: three VEC3 of floats with
        // stride 16 take 2 * 16 + 12 = 44 bytes. An empty accessor has no end to check.
        if (count < 0 || start < 0 || step < size * perElement
            || count > 0 && start + step * (count - 1) + size * perElement > _numbers.Length)
            throw new InvalidDataException($"accessor {accessorIndex} lies outside the file");

        var normalized = accessor.TryGetProperty("normalized", out var flag) && flag.GetBoolean();
        var numbers = new float[count * perElement];
        // With three floats per element, stride 16 and start 100, number 7 is the second of
        // element 2: 100 + 2 * 16 + 1 * 4 = 136.
        for (var i = 0; i < numbers.Length; i++)
            numbers[i] = Read(_numbers.Span[(int)(start + i / perElement * step + i % perElement * size)..], kind, normalized);

        return numbers;
    }

    public static int Number(JsonElement owner, string key, int other) =>
        owner.TryGetProperty(key, out var number) ? number.GetInt32() : other;

    /// <summary>
    /// Signed kinds have one step more below zero than above: -128 / 127 is about -1.008, hence the
    /// clamp to -1.
    /// </summary>
    private static float Read(ReadOnlySpan<byte> at, int kind, bool normalized) => kind switch
    {
        5120 => normalized ? MathF.Max((sbyte)at[0] / 127f, -1) : (sbyte)at[0],
        5121 => normalized ? at[0] / 255f : at[0],
        5122 => normalized ? MathF.Max(MemoryMarshal.Read<short>(at) / 32767f, -1) : MemoryMarshal.Read<short>(at),
        5123 => normalized ? MemoryMarshal.Read<ushort>(at) / 65535f : MemoryMarshal.Read<ushort>(at),
        5125 => MemoryMarshal.Read<uint>(at),
        _ => MemoryMarshal.Read<float>(at),
    };

    private static string TypeOf(int perElement) => perElement switch { 1 => "SCALAR", 16 => "MAT4", _ => $"VEC{perElement}" };

    private static uint Read(ReadOnlyMemory<byte> file, int at) => BinaryPrimitives.ReadUInt32LittleEndian(file.Span[at..]);
}
