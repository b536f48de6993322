using Xunit.Sdk;
using Xunit.v3;

// The engine, and what the client knows of the running match, exist once in a process.
[assembly: Parallelization(Mode = ParallelMode.None)]
