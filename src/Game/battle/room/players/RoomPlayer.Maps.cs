using System.Diagnostics.CodeAnalysis;

namespace Meridel;

// What the computer player looks at.
public sealed partial class RoomPlayer
{
    private RoomGridMap mLocationMap, mWorkingMap;

    /// <summary>Where his units stand, over the whole stage.</summary>
    public RoomGridMap LocationMap => mLocationMap;

    /// <summary>Over the drop area; the computer weighs its drops on it.</summary>
    public RoomGridMap WorkingMap => mWorkingMap;

    public void UpdateLocationMap() => UpdateLocationMap(onlyMovers: false);

    internal void UpdateLocationMap(bool onlyMovers)
    {
        mLocationMap.CleanGridValue();
        foreach (var entry in mUnits)
        {
            if (entry.Unit.mAgent is not { } agent || (onlyMovers && !agent.MoveableObject))
                continue;

            var diameter = (int)MathF.Round(2 * agent.Radius, MidpointRounding.ToEven);
            var stamp = RoomGridMap.GetTemplate(Math.Max(diameter, 1));
            stamp.Center = mLocationMap.GetGridPosition(agent.Position);
            mLocationMap.AddMap(stamp, 1);
        }

        mLocationMap.SetNeedUpdate();
    }

    [MemberNotNull(nameof(mLocationMap), nameof(mWorkingMap))]
    private void CreateMaps(StageAreaConfig area)
    {
        mLocationMap = RoomGridMap.Over(area.Bounds);
        mWorkingMap = RoomGridMap.Over(area.PlayCardBounds);
    }
}
