// Each test draws with all the processor has.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
