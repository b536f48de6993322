using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The whole state of a match at one tick, in plain memory that is copied and checksummed as it is.</summary>
public sealed unsafe partial class Frame : FrameBase
{
    private readonly SystemBase[] _systems;

    public Frame(SystemBase[] systems, RuntimeConfig config, FP deltaTime)
        : base(sizeof(Globals), EntitiesSize, config.MaxPlayers)
    {
        _systems = systems;
        RuntimeConfig = config;
        Rules = config.GameConfigData.Instance ?? throw Missing("rules", config.GameConfigData);
        Layout = config.MapObjectivePointsData.Instance ?? throw Missing("layout", config.MapObjectivePointsData);
        Signals = new FrameSignals(this, systems);
        Events = new FrameEvents(this);
        InitialiseSlots();

        Map = config.Map.Instance ?? throw Missing("map", config.Map);
        Global->Map = Map;
        Global->PhysicsSettings = Layers.CreateSettings();
        _scene = new(Map.Grid, &Global->PhysicsSettings, &Global->PhysicsContacts);
        Global->RngSession = RngSession.FromSeed(config.Seed);
        Global->DeltaTime = deltaTime;
        foreach (var system in systems)
            Global->Systems.Set(system.RuntimeIndex);
    }

    /// <summary>What the match started from. It is the same for all frames and never part of them.</summary>
    public RuntimeConfig RuntimeConfig { get; }

    public GameControllerData Rules { get; }
    public MapObjectivePointsData Layout { get; }
    public Map Map { get; }
    public FrameSignals Signals { get; }
    public FrameEvents Events { get; }

    public Globals* Global => (Globals*)GlobalsBlock;
    public FP DeltaTime => Global->DeltaTime;
    public RngSession* RNG => &Global->RngSession;

    /// <summary>The view template of that name; none for no name.</summary>
    public AssetRefEntityPrefab FindPrefab(string? name) => EntityPrefab.Find(name);

    /// <summary>The system of exactly that class with its place in the order; null and -1 when the match has none.</summary>
    public (SystemBase? System, int RuntimeIndex) FindSystem<T>() where T : SystemBase
    {
        foreach (var system in _systems)
            if (system.GetType() == typeof(T))
                return (system, system.RuntimeIndex);
        SimulationLog.Error($"System '{typeof(T).Name}' not found, did you forget to add it to SystemSetup.CreateSystems ?");
        return (null, -1);
    }

    /// <summary>Takes a system out of the match for good: it neither runs nor hears signals, from this moment on.</summary>
    public void DisableSystem<T>() where T : SystemBase
    {
        var (system, index) = FindSystem<T>();
        if (system == null || !Global->Systems.IsSet(index))
            return;
        Global->Systems.Clear(index);
        try
        {
            system.OnDisabled(this);
        }
        catch (Exception exception)
        {
            Report(exception);
        }
    }

    private static InvalidOperationException Missing(string what, IAssetLink link) =>
        new($"The match has no {what}: its start configuration names the asset '{link.Guid}', which doesn't exist.");
}
