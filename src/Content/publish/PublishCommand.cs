/*
 * Carries out the publish command: it reads the options, loads the signing key, checks it against
 * the package and lets Publisher write the update, then prints the names of the new files. Both
 * key checks come before Publisher runs, so a refused key ends the command before the server
 * folder is touched. Run returns 0 on success, 2 with the usage text when a required option is
 * missing, and 1 with a message for the exceptions it expects.
 */
using System.Security.Cryptography;

namespace Meridel.Content;

/// <summary>"content publish 1.0.1 --package FOLDER --server FOLDER --key FILE".</summary>
internal static class PublishCommand
{
    public const string Usage = """
        content publish VERSION --package FOLDER --server FOLDER --key FILE [--last FOLDER]
                                                              writes what players fetch who have the version before, signed with that key;
                                                              the first time, and only then, "last" is the package that they have
        """;

    private const string P256 = "1.2.840.10045.3.1.7";

    public static int Run(string[] args)
    {
        var options = new Dictionary<string, string>();
        // Options come in pairs after the version in args[0]. A repeated option keeps its last
        // value. Once the three required ones are found, args[0] is sure to exist.
        for (var i = 1; i + 1 < args.Length; i += 2)
            options[args[i]] = args[i + 1];

        if (!options.Remove("--package", out var package) || !options.Remove("--server", out var server)
            || !options.Remove("--key", out var keyFile))
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }

        try
        {
            using var key = ReadKey(keyFile);
            CheckKey(key, keyFile, package);
            var last = options.GetValueOrDefault("--last", server);
            foreach (var file in new Publisher(package, last, server, key).Publish(new ClientVersion(args[0])))
                Console.WriteLine(file);

            return 0;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine(e.Message);
            return 1;
        }
    }

    // Every player's game would refuse an update that is signed with another key.
    private static void CheckKey(ECDsa key, string keyFile, string package)
    {
        using var start = new BundleReader(Path.Combine(package, Assets.StartBundle));
        using var settings = ObjectReader.Parse(start.Read(Builder.SettingsFile));
        // The result is not kept, so the call matters for its effect; it has to stay ahead of the
        // comparison with UpdateSignature.PublicKey.
        UpdateSettings.Read(settings.RootElement);
        var given = Convert.ToBase64String(key.ExportSubjectPublicKeyInfo());
        if (UpdateSignature.PublicKey != given && !UpdateSignature.AllowsUnsigned)
            throw new InvalidDataException($"{keyFile} does not fit the SigningKey of {package}; its public half is {given}");
    }

    /// <summary>
    /// The caller owns the returned key and disposes of it; a refused key is disposed of here.
    /// </summary>
    private static ECDsa ReadKey(string file)
    {
        var key = ECDsa.Create();
        try
        {
            key.ImportFromPem(File.ReadAllText(file));
            // Exporting the private part throws when the PEM holds only a public key, so that case
            // ends in the same message as a wrong curve or unreadable text.
            if (key.ExportParameters(includePrivateParameters: true).Curve.Oid.Value == P256)
                return key;
        }
        catch (Exception e) when (e is ArgumentException or CryptographicException)
        {
            // Nothing of the key may get into a log.
        }

        key.Dispose();
        throw new InvalidDataException($"{file} holds no private key of the curve P-256");
    }
}
