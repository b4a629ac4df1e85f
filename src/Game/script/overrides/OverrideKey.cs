using System.Text;

namespace Meridel;

/// <summary>
/// The name of a method's slot: "Type.Method", or "Type.Method(int,List&lt;int&gt;,ref float)" when it has
/// overloads; out parameters are written as ref, too.
/// The build names the slots by this rule, and the running game finds the methods by it.
/// </summary>
[NoOverrides]
internal static class OverrideKey
{
    private static readonly Dictionary<string, string> Keywords = new()
    {
        ["Boolean"] = "bool",
        ["Byte"] = "byte",
        ["SByte"] = "sbyte",
        ["Char"] = "char",
        ["Int16"] = "short",
        ["UInt16"] = "ushort",
        ["Int32"] = "int",
        ["UInt32"] = "uint",
        ["Int64"] = "long",
        ["UInt64"] = "ulong",
        ["Single"] = "float",
        ["Double"] = "double",
        ["String"] = "string",
        ["Object"] = "object",
    };

    /// <param name="type">Full name of the class; nested ones after "/" or "+".</param>
    /// <param name="parameters">Full names of the parameters' types, or null for a method without overloads.</param>
    public static string Of(string type, string method, IEnumerable<string>? parameters)
    {
        var key = $"{type[(type.LastIndexOf('.') + 1)..].Replace('/', '.').Replace('+', '.')}.{method}";
        return parameters is null ? key : $"{key}({string.Join(',', Short(parameters))})";
    }

    private static IEnumerable<string> Short(IEnumerable<string> types)
    {
        foreach (var type in types)
            yield return Short(type);
    }

    // "System.Collections.Generic.List`1<System.Int32>" and, as reflection writes it,
    // "System.Collections.Generic.List`1[System.Int32]" both become "List<int>".
    private static string Short(string type)
    {
        if (type.EndsWith('&'))
            return "ref " + Short(type[..^1]);

        var text = new StringBuilder();
        var word = 0; // where the present word begins in the text
        for (var i = 0; i <= type.Length; i++)
        {
            var c = i < type.Length ? type[i] : ' ';
            if (char.IsLetterOrDigit(c) || c == '_')
            {
                text.Append(c);
                continue;
            }

            var name = text.ToString(word, text.Length - word);
            text.Length = word;
            if (c is '.' or '/' or '+')
                continue; // only the last part of a full name counts

            text.Append(Keywords.GetValueOrDefault(name, name));
            if (c == '`')
            {
                while (i + 1 < type.Length && char.IsDigit(type[i + 1]))
                    i++;
            }
            else if (c != ' ')
            {
                var ofGeneric = c == '[' && type[i + 1] is not (']' or ',') || c == ']' && type[i - 1] is not ('[' or ',');
                text.Append(ofGeneric ? c == '[' ? '<' : '>' : c);
            }

            word = text.Length;
        }

        return text.ToString();
    }
}
