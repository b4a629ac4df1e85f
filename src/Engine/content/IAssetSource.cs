using System.Text.Json;

namespace Engine;

/// <summary>Where the references of a file lead: to open bundles in the game, to source files in the content builder.</summary>
internal interface IAssetSource
{
    /// <summary>The asset at a path like "/models/army/soldier.glb#Run", else a stand-in or null.</summary>
    EngineObject? Find(string path, Type type);

    /// <summary>The template that a node begins as a copy of.</summary>
    JsonElement? FindObject(string path);

    Model? FindModel(string path);

    /// <summary>A file has a fault. The rest of it is read all the same.</summary>
    void Complain(string file, Place place, string fault);
}
