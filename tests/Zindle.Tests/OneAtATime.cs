using Xunit.Sdk;
using Xunit.v3;

// The engine's state is static: two tests at once would step each other's objects.
[assembly: Parallelization(Mode = ParallelMode.None)]
