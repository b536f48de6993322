using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Thornmaw.Benchmarks.Client;
using Thornmaw.Benchmarks.Services;

if (args is ["relay", ..]) return await RelayLoad.Run(args[1..]);
if (args is ["flood", ..])
    return await Flood.Run(args[1..]);
if (args is ["attack", ..])
    return await Attack.Run(args[1..]);
if (args is ["seats", ..])
    return await BadSeats.Run(args[1..]);
if (args is ["network", ..]) return await BadNetwork.Run(args[1..]);
if (args is ["capacity", ..]) return await Capacity.Run(args[1..]);
if (args is ["menu"]) return MenuTime.Run();
if (args is ["sign-in"]) return SignInTime.Run();
if (args is ["battle"])
    return BattleTime.Run();

// Benchmarks run in this process: the project that is generated for them by default wouldn't build under the solution's rules.
var config = DefaultConfig.Instance
    .AddJob(Job.ShortRun.WithToolchain(new InProcessEmitToolchain(new())))
    .AddDiagnoser(MemoryDiagnoser.Default)
    .WithArtifactsPath(Path.Combine(AppContext.BaseDirectory, "results"));
BenchmarkSwitcher.FromAssembly(typeof(RelayLoad).Assembly).Run(args, config);
return 0;
