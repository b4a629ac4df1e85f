namespace Meridel;

/// <summary>
/// Steps all units and projectiles, in the order in which they came. Who comes or goes during a step
/// does so at the beginning of the next.
/// </summary>
public static class LGObjectManager
{
    private static readonly List<LGObject> mLgObjectList = [], mNewList = [], mRemoveList = [];

    public static void AddObject(LGObject? o)
    {
        if (!o.Exists())
            return;

        mRemoveList.Remove(o);
        mNewList.Add(o);
    }

    public static void RemoveObject(LGObject? o)
    {
        if (o is null)
            return;

        mNewList.Remove(o);

        // Once, for that is all that an addition takes back: a spare may come and go several times in a step.
        if (!mRemoveList.Contains(o))
            mRemoveList.Add(o);
    }

    public static void Clear()
    {
        mLgObjectList.Clear();
        mNewList.Clear();
        mRemoveList.Clear();
    }

    public static void Update(FPS_INTERVAL tier)
    {
        if (tier == FPS_INTERVAL.FPS_INTERVAL_30)
            Admit();

        // By index: a step may end the battle, which empties the list.
        for (var i = 0; i < mLgObjectList.Count; i++)
        {
            try
            {
                mLgObjectList[i].FrameMove(tier);
            }
            catch (Exception e)
            {
                Repo.LogException(e);
            }
        }
    }

    private static void Admit()
    {
        foreach (var o in mNewList)
        {
            if (o.Exists() && !mLgObjectList.Contains(o))
                mLgObjectList.Add(o);
        }

        foreach (var o in mRemoveList)
            mLgObjectList.Remove(o);

        mNewList.Clear();
        mRemoveList.Clear();
    }
}
