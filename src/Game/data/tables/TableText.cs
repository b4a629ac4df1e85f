using System.Buffers;
using System.Text;

namespace Meridel;

/// <summary>The text of a table, line by line. Lines end with CR LF; empty ones do not count.</summary>
internal sealed class TableText : IDisposable
{
    public static ReadOnlySpan<byte> ByteOrderMark => [0xEF, 0xBB, 0xBF];

    private readonly char[] _text;
    private readonly int _length;
    private int _next;

    public TableText(ReadOnlySpan<byte> utf8)
    {
        if (utf8.StartsWith(ByteOrderMark))
            utf8 = utf8[ByteOrderMark.Length..];

        _text = ArrayPool<char>.Shared.Rent(utf8.Length);
        _length = Encoding.UTF8.GetChars(utf8, _text);
    }

    /// <summary>The number of the line that came last, as an editor counts.</summary>
    public int LineNumber { get; private set; }

    /// <summary>At least as many as there are lines.</summary>
    public int LineCount => _text.AsSpan(0, _length).Count('\n') + 1;

    public bool Next(out ReadOnlySpan<char> line)
    {
        while (_next < _length)
        {
            line = _text.AsSpan(_next, _length - _next);
            var end = line.IndexOf("\r\n");
            if (end >= 0)
                line = line[..end];

            _next += line.Length + 2;
            LineNumber++;
            if (!line.IsEmpty)
                return true;
        }

        line = default;
        return false;
    }

    public void Dispose() => ArrayPool<char>.Shared.Return(_text);
}
