/*
 * Checks the start of the bundle manager with a damaged manifest, and the filling of the shader
 * manager from two bundles. PrepareAssetBundle is run as a coroutine by the game instance, and the
 * errors it reports are collected with ExpectError. Both tests call Start before they replace or
 * add files in the package.
 */
using System.Text;

namespace Game.Tests;

public class StartTests : BundleTest
{
    private static readonly byte[] Shader = Encoding.UTF8.GetBytes("// shader: Toon/Basic");

    [Fact]
    public void A_damaged_manifest_stops_the_start_but_not_the_load_of_shaders()
    {
        Start();
        File.WriteAllText(Path.Combine(App.PackageFolder, "AssetBundle/AssetBundle"), "cut off");
        // Clearing the flag makes the next Startup read the manifest again, now with text that is
        // not a bundle.
        ResourceBundleManager.Startuped = false;

        Assert.Throws<InvalidOperationException>(Manager.Startup);
        ExpectError("not a bundle");
        ExpectError("Load bundle manifest failed of empty.");

        var shaders = Meridel.Game.Instance!.Run(Manager.PrepareAssetBundle());
        // The manifest fails a second time here, hence the second pair of errors, but the
        // coroutine still finishes.
        Assert.True(shaders.IsDone);
        ExpectError("not a bundle");
        ExpectError("Load bundle manifest failed of empty.");

        Start();
        Assert.True(ResourceBundleManager.Startuped);
    }

    [Fact]
    public void Shaders_come_from_their_bundles()
    {
        var custom = Utility.GetMd5Hash("CustomShader");
        Start();
        Write(Utility.GetMd5Hash("BuiltinShader"), ("builtinshaderlist.json", Encoding.UTF8.GetBytes(
            """{ "components": [ { "type": "ShaderList", "m_shaderNames": [ "", "Engine/Unknown" ] } ] }""")));
        // Both entries hold the same text and so the same shader name: the first is added and the
        // second is reported as a failure.
        Write(custom, ("shaders/toon.glsl", Shader), ("shaders/copy.glsl", Shader));

        var load = Meridel.Game.Instance!.Run(Manager.PrepareAssetBundle());
        RunUntil(() => load.IsDone);

        ExpectError("Add built-in shader into manager failed at: Engine/Unknown");
        ExpectError("Add shader into manager failed at: Toon/Basic");
        Assert.True(ResourceShaderManager.Instance.Find("Toon/Basic")!.Exists());
        Assert.Null(ResourceShaderManager.Instance.Find("Toon/Other", bIncludeBuitin: true));
        Manager.ClearAssetsBundle();
        Assert.Contains(custom, OpenBundles);
        // The shader manager is a shared instance, so it is emptied for whatever runs next.
        ResourceShaderManager.Instance.Release();
    }
}
