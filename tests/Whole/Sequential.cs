// The engine and the game keep static state: one test after another.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
