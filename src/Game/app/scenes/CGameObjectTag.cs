/*
 * Names the tags of nodes in one place and compares a node's tag with one of them.
 */
namespace Meridel;

/// <summary>The tags that battle code gives to nodes.</summary>
public static class CGameObjectTag
{
    public const string
        TagMonster = "Monster", TagWeapon = "Weapon", TagBullet = "Bullet", TagStaticCollider = "StaticCollider",
        TagEffect = "Effect", TagFxTemporaire = "FxTemporaire", TagUI = "UI", TagTerrain = "Terrain",
        TagEditor = "Editor", TagCameraPlayer = "CameraPlayer", TagBuildPoint = "BuildPoint", TagBuilding = "Building",
        TagUICamera = "UICamera", TagHeatDistortionCheap = "HeatDistortionCheap", TagGround = "Ground",
        TagObstacle = "Obstacle", TagPlayer = "Player", TagEffectBeam = "EffectBeam";

    /// <summary>
    /// A missing node or an empty tag name matches nothing, so two empty tags are not the same. The
    /// comparison is case-sensitive.
    /// </summary>
    public static bool IsSameTag(Node? CurrentObject, string? strTagName) =>
        CurrentObject.Exists() && !string.IsNullOrEmpty(strTagName) && CurrentObject!.Tag == strTagName;
}
