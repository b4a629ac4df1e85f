using System.Security.Cryptography;
using System.Text;

namespace Meridel.Content;

/// <summary>Changes the contents of an asset on its way into an enciphered pack.</summary>
internal delegate byte[] PackCipher(string asset, byte[] content);

/// <summary>A bundle that holds a whole folder. Its file is named by the MD5 of a word.</summary>
/// <param name="Name">What an asset is called inside, from its path: {0} the whole path, {1} without the extension.</param>
internal sealed record Pack(string Word, string Folder, string Name = "{0}", bool Enciphered = false)
{
    public static readonly Pack[] All =
    [
        new("lua", "lua/", "assets/restemp/{0}.bytes", Enciphered: true),
        new("excel", "exceldata/", "assets/restemp/{1}.bytes", Enciphered: true),
        new("animation", "others/animation/", "assets/{1}.asset"),
        new("bullet", "others/bullet/", "assets/{1}.asset"),
        new("stage", "others/stage/", "assets/{1}.asset"),
        new("stagearea", "others/stagearea/", "assets/{1}.asset"),
        new("BuiltinShader", "shaders/builtinshaderlist.json"),
        new("CustomShader", "shaders/"),
    ];

    public string Bundle => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(Word)));

    /// <summary>The pack that takes a file; most files have a bundle of their own.</summary>
    public static Pack? Of(SourceFile file) => Array.Find(All, pack => file.Asset.StartsWith(pack.Folder, StringComparison.Ordinal));

    public void AddTo(BundleWriter bundle, SourceFile file, PackCipher cipher)
    {
        var name = string.Format(Name, file.Asset, Path.ChangeExtension(file.Asset, null));
        bundle.Add(name, Enciphered ? AssetKind.Raw : file.Kind, Enciphered ? cipher(name, file.Bytes) : file.Bytes);
    }
}
