using System.Collections;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class RoutineTests : EngineTest
{
    private readonly Host _host;

    public RoutineTests() => _host = new SceneObject("host").AddComponent<Host>();

    [Fact]
    public void StepsComeOneAFrameFromTheStartingCallOn()
    {
        _host.InFrame = () => _host.StartRoutine(Count(3));
        Step();
        Assert.Equal(["0"], Trace);
        _host.InFrame = null;
        Step();
        Assert.Equal(["0", "1"], Trace);
        Step(3);
        Assert.Equal(["0", "1", "2", "end"], Trace);
    }

    [Fact]
    public void EachWaitEndsInItsFrame()
    {
        _host.InLateFrame = () => Trace.Add("late");
        Clock.Scale = 0.5f;
        var delay = Wait.Seconds(0.1f);
        _host.StartRoutine(Steps());
        for (var i = 1; i <= 8; i++)
        {
            Trace.Add($"{i}:");
            Step();
        }
        Assert.Equal(
            "1: late 2: half late 3: late 4: half again late 5: late end 6: nested late 7: late 8: real late",
            string.Join(" ", Trace));

        IEnumerator Steps()
        {
            yield return delay;
            Trace.Add("half");
            yield return delay;
            Trace.Add("half again");
            yield return null;
            yield return Wait.EndOfFrame;
            Trace.Add("end");
            yield return Nested();
            yield return Wait.RealSeconds(0.2f);
            Trace.Add("real");
        }

        IEnumerator Nested()
        {
            yield return null;
            Trace.Add("nested");
        }
    }

    [Fact]
    public void ARoutineMayReplaceItselfFromInside()
    {
        Routine? handle = null;
        _host.StartRoutine(First(), out handle);
        Step(3);
        Assert.Equal(["first", "second", "rest of first", "second goes on"], Trace);
        Assert.False(handle.IsRunning);

        IEnumerator First()
        {
            Trace.Add("first");
            handle!.Stop();
            _host.StartRoutine(Second(), out handle);
            Trace.Add("rest of first");
            yield return null;
            Trace.Add("never");
        }

        IEnumerator Second()
        {
            Trace.Add("second");
            yield return null;
            Trace.Add("second goes on");
        }
    }

    [Fact]
    public void RoutinesEndWithTheirObjectNotWithTheirComponent()
    {
        _host.StartRoutine(Guarded());
        _host.Enabled = false;
        Step();
        Assert.Equal(["step"], Trace);
        _host.SceneObject.SetActive(false);
        _host.SceneObject.SetActive(true);
        Step();
        Assert.Equal(["step", "cleaned up"], Trace);

        IEnumerator Guarded()
        {
            try
            {
                while (true)
                {
                    yield return null;
                    Trace.Add("step");
                }
            }
            finally
            {
                Trace.Add("cleaned up");
            }
        }
    }

    [Fact]
    public void ActionsRunLaterOrAgainAndAgain()
    {
        _host.Delay(0.2f, () => Trace.Add("later"));
        var again = _host.Repeat(0.3f, () => Trace.Add("again"));
        Step(6);
        again.Stop();
        Step(6);
        Assert.Equal(["later", "again", "again"], Trace);
    }

    [Fact]
    public void AFaultEndsOnlyItsRoutine()
    {
        _host.StartRoutine(Fail());
        _host.StartRoutine(Count(1));
        Step(2);
        Assert.Equal(["0", "end"], Trace);
        Assert.Contains("host (Host): System.InvalidOperationException: broken", Assert.Single(Errors));
        Errors.Clear();

        static IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("broken");
        }
    }

    private IEnumerator Count(int steps)
    {
        for (var i = 0; i < steps; i++)
        {
            Trace.Add(i.ToString());
            yield return null;
        }
        Trace.Add("end");
    }

    private sealed class Host : Behaviour
    {
        public Action? InFrame { get; set; }

        public Action? InLateFrame { get; set; }

        protected override void OnFrame() => InFrame?.Invoke();

        protected override void OnLateFrame() => InLateFrame?.Invoke();
    }
}
