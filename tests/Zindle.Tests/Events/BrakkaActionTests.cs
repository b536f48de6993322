using Thornmaw.Utilities;
using Xunit;

namespace Thornmaw.Zindle.Tests.Events;

public sealed class BrakkaActionTests
{
    private readonly BrakkaAction<int> _event = new();
    private readonly List<string> _calls = [];

    [Fact]
    public void ListenersRunOnceEachInOrderAndOneShotsAreForgotten()
    {
        _event.AddOnce(Once);
        _event.AddListener(First);
        _event.AddListener(Second);
        _event.AddListener(First);
        _event.AddOnce(Once);
        _event.AddOnce(First);

        _event.Invoke(1);
        _event.Invoke(2);
        _event.RemoveListener(First);
        _event.Invoke(3);

        Assert.Equal(["first 1", "second 1", "once 1", "first 1", "first 2", "second 2", "second 3"], _calls);
    }

    [Fact]
    public void ChangesDuringACall()
    {
        _event.AddListener(value =>
        {
            _event.AddOnce(Once);
            _event.AddListener(Second);
            _event.RemoveListener(First);
        });
        _event.AddListener(First);

        _event.Invoke(1);

        Assert.Equal(["first 1", "once 1"], _calls);
    }

    [Fact]
    public void AOneShotThatRaisesItsOwnEventRunsOnce()
    {
        _event.AddListener(First);
        _event.AddOnce(Raise);

        _event.Invoke(1);
        _event.Invoke(3);

        Assert.Equal(["first 1", "raise", "first 2", "first 3"], _calls);

        void Raise(int value)
        {
            _calls.Add("raise");
            _event.Invoke(value + 1);
            _event.AddOnce(Raise);
        }
    }

    [Fact]
    public void AfterAFailureOneShotsAreStillWaiting()
    {
        var fails = true;
        _event.AddOnce(Once);
        _event.AddOnce(_ => { if (fails) throw new InvalidOperationException(); });
        Assert.Throws<InvalidOperationException>(() => _event.Invoke(1));

        fails = false;
        _event.Invoke(2);
        _event.Invoke(3);

        Assert.Equal(["once 1", "once 2"], _calls);
    }

    [Fact]
    public void RaisingAllocatesNothing()
    {
        _event.AddListener(static _ => { });
        _event.AddListener(static _ => { });
        _event.Invoke(0);

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++)
            _event.Invoke(i);

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    private void First(int value) => _calls.Add($"first {value}");
    private void Second(int value) => _calls.Add($"second {value}");
    private void Once(int value) => _calls.Add($"once {value}");
}
