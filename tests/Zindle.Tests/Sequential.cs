using Xunit.v3;
using Xunit.Sdk;

// Scenes, clocks and pools belong to the whole process.
[assembly: Parallelization(Mode = ParallelMode.None)]
