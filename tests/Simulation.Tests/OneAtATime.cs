using Xunit.Sdk;
using Xunit.v3;

// All tests look assets up in the one database of the process.
[assembly: Parallelization(Mode = ParallelMode.None)]
