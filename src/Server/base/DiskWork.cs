namespace Meridel.Server;

/// <summary>Work with files, one piece after the other, away from the server's thread.</summary>
internal sealed class DiskWork(PracticeServer server)
{
    private volatile Task _last = Task.CompletedTask;

    /// <summary>Pieces whose end the server's thread has not heard of yet.</summary>
    public int Waiting { get; private set; }

    /// <summary>Ends when all is done that has been asked for so far. Any thread may wait for it.</summary>
    public Task Done => _last;

    /// <param name="what">For the log, should it fail.</param>
    /// <param name="done">Hears on the server's thread what has gone wrong, or null.</param>
    public void Add(string what, Action work, Action<Exception?>? done = null)
    {
        Waiting++;
        _last = _last.ContinueWith(_ =>
        {
            var fault = Try(what, work);
            server.Post(() =>
            {
                Waiting--;
                done?.Invoke(fault);
            });
        }, TaskScheduler.Default);
    }

    /// <summary>Blocks until all is done. False when nothing was waiting.</summary>
    public bool Finish()
    {
        _last.GetAwaiter().GetResult();
        return Waiting > 0;
    }

    private Exception? Try(string what, Action work)
    {
        try
        {
            work();
            return null;
        }
        catch (Exception e)
        {
            server.Log.Add("disk", $"{what} not stored: {e.Message}", 0);
            return e;
        }
    }
}
