namespace Engine;

/// <summary>Calls that may fail without stopping the others. Give static lambdas, they cost nothing.</summary>
internal static class Guard
{
    public static void Call(Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e);
        }
    }

    public static void Call<T>(T target, Action<T> call)
    {
        try
        {
            call(target);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e);
        }
    }
}
