using System.Collections.Concurrent;

namespace Thornmaw.Engine;

/// <summary>
/// Steps everything once a frame, in a fixed order: devices, interface events, first frames, frames, routines, animators, late
/// frames, layout. The window draws afterwards.
/// </summary>
public static class GameLoop
{
    private static readonly BehaviourList Frames = new(late: false);
    private static readonly BehaviourList LateFrames = new(late: true);
    private static readonly List<Behaviour> Newcomers = [];
    private static readonly List<Routine> Routines = [];
    private static readonly ConcurrentQueue<Action> Posted = [];

    /// <summary>False while a tool looks at scenes without playing them: wired listeners then stay silent.</summary>
    public static bool IsPlaying { get; set; } = true;

    /// <summary>Raised when everything was discarded. Classes that keep state in static fields must clear it now.</summary>
    public static event Action? WasReset;

    /// <summary>Runs one frame that took so many seconds.</summary>
    public static void Step(float seconds)
    {
        Clock.Advance(seconds);
        Devices.BeginFrame(seconds);
        InterfaceLoop.BeginFrame();
        RunPosted();
        Scenes.FinishLoads();
        RunFirstFrames();
        Frames.Run();
        ResumeRoutines(frameEnd: false);
        // What this frame created must be set up before it is placed and drawn.
        RunFirstFrames();
        Animator.StepAll();
        BonePoint.FollowAll();
        LateFrames.Run();
        FogOfWar.Step(Clock.FrameTime);
        InterfaceLoop.EndFrame(seconds);
        ResumeRoutines(frameEnd: true);
        SoundStage.Step(Clock.UnscaledFrameTime);
    }

    /// <summary>Runs an action at the start of the next frame. May be called from any thread.</summary>
    public static void Post(Action action) => Posted.Enqueue(action);

    /// <summary>Runs a function at the start of the next frame and resolves with its result.</summary>
    public static Promise<T> Later<T>(Func<T> work)
    {
        var promise = new Promise<T>();
        Post(() =>
        {
            T result;
            try
            {
                result = work();
            }
            catch (Exception exception)
            {
                promise.Reject(exception);
                return;
            }
            promise.Resolve(result);
        });
        return promise;
    }

    /// <summary>Forgets every object, scene and clock: the state of a program that has just started.</summary>
    public static void Reset()
    {
        Scenes.Reset();
        Frames.Clear();
        LateFrames.Clear();
        Newcomers.Clear();
        Routines.Clear();
        Posted.Clear();
        Resources.Reset();
        Clock.Reset();
        IsPlaying = true;
        Application.Reset();
        Devices.Reset();
        SoundStage.Reset();
        InterfaceLoop.Reset();
        Bodies.Reset();
        Renderer.Reset();
        Camera.Reset();
        Tread.Reset();
        Animator.Reset();
        BonePoint.Reset();
        FogOfWar.Reset();
        ParticleSystem.ResetSeeds();
        WasReset?.Invoke();
    }

    internal static void Add(Behaviour behaviour, bool needsFirstFrame)
    {
        var hooks = FrameHooks.Of(behaviour.GetType());
        if (needsFirstFrame && hooks.FirstFrame)
            Newcomers.Add(behaviour);
        if (hooks.Frame)
            Frames.Add(behaviour);
        if (hooks.LateFrame)
            LateFrames.Add(behaviour);
    }

    internal static void Remove(Behaviour behaviour)
    {
        Frames.Remove(behaviour);
        LateFrames.Remove(behaviour);
    }

    internal static void Start(Routine routine)
    {
        routine.Step();
        if (routine.IsRunning)
            Routines.Add(routine);
    }

    // What an action posts in turn waits for the next frame.
    private static void RunPosted()
    {
        for (var left = Posted.Count; left > 0 && Posted.TryDequeue(out var action); left--)
            Log.Guard(action);
    }

    // The list may grow meanwhile: what is created in a first frame has its own first frame at once.
    private static void RunFirstFrames()
    {
        for (var i = 0; i < Newcomers.Count; i++)
            Newcomers[i].RunFirstFrame();
        Newcomers.Clear();
    }

    private static void ResumeRoutines(bool frameEnd)
    {
        var count = Routines.Count;
        for (var i = 0; i < count; i++)
            if (Routines[i].WaitsForFrameEnd == frameEnd)
                Routines[i].Resume();
        Routines.RemoveAll(static routine => !routine.IsRunning);
    }
}
