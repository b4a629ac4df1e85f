/*
 * Checks that GlobalFun finds a unit's bone by a place number, and gives null for a missing bone
 * or unit.
 */
namespace Game.Tests;

public sealed class GlobalFunTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_bone_is_the_first_active_one_of_its_name()
    {
        var unit = new Node("Unit");
        // This Head is passed over because its parent is inactive. The one inside Body wins over
        // the one directly below the unit, so children are searched before later siblings.
        new Node("Head", new Node("OldBody", unit) { Active = false });
        var body = new Node("Body", unit);
        var head = new Node("Head", body);
        new Node("Head", unit);

        Assert.Same(head, GlobalFun.GetBoneTransformBySingPlace(unit, (int)ENUM_SING_PLACE.SING_PLACE_HEAD));
        Assert.Same(body, GlobalFun.GetBoneTransformBySingPlace(unit, (int)ENUM_SING_PLACE.SING_PLACE_BIP));
        Assert.Null(GlobalFun.GetBoneTransformBySingPlace(unit, (int)ENUM_SING_PLACE.SING_PLACE_OVERHEAD));
        Assert.Null(GlobalFun.GetBoneTransformBySingPlace(null, 0));
    }
}
