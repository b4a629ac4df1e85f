namespace Meridel;

/// <summary>How hirelings follow their leader, from the module "Game.Config.HirelingParam".</summary>
public static class HirelingParam
{
    // Squares of distances in metres, and an angle.
    public static float PetFormRangeSq = 2.25f;
    public static float PetFightRangeSq = 1225;
    public static float PetFormRangeRunSq = 9;
    public static float PetExpressRangeSq = 2025;
    public static float PetFastRangeSq = 25;
    public static float PetFormRadian = 0.7854f;

    /// <summary>The formation of one hireling, of two and so on: x and z of each place in turn.</summary>
    public static readonly List<List<float>> FormList = [];

    public static void Load()
    {
        if (LuaScript.Acquire("Game.Config.HirelingParam") is not { } script)
            return;

        Read("PetFormRangeSq", out PetFormRangeSq);
        Read("PetFightRangeSq", out PetFightRangeSq);
        Read("PetFormRangeRunSq", out PetFormRangeRunSq);
        Read("PetExpressRangeSq", out PetExpressRangeSq);
        Read("PetFastRangeSq", out PetFastRangeSq);
        Read("PetFormRadian", out PetFormRadian);

        IsGetSucccess("FORMATION.num", script.Get("FORMATION.num", out int count, 0));
        FormList.Clear();
        for (var i = 1; i <= count; i++)
        {
            var places = new List<float>();
            IsGetSucccess($"FORMATION.form_{i}", script.Get($"FORMATION.form_{i}", places));
            FormList.Add(places);
        }

        void Read(string name, out float value) => IsGetSucccess(name, script.Get(name, out value, 0));
    }

    /// <summary>Logs the name of a parameter that could not be read.</summary>
    public static void IsGetSucccess(string strName, bool bState)
    {
        if (!bState)
            Repo.LogError(ELogType.Init, $"Load:::fail::name is :::{strName}");
    }

    /// <summary>Sets x and z to a place of a formation, both counted from 1. A place that is not there changes nothing.</summary>
    public static void GetPos(int formIndex, int formPos, ref Vector3 vec3)
    {
        if (formIndex <= 0 || formIndex > FormList.Count)
            return;

        var places = FormList[formIndex - 1];
        if (places.Count != 2 * formIndex || formPos <= 0 || formPos > formIndex)
            return;

        vec3.X = places[2 * formPos - 2];
        vec3.Z = places[2 * formPos - 1];
    }
}
