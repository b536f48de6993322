using Xunit;

namespace Thornmaw.Services.Tests;

public sealed class FairQueueTests
{
    [Fact]
    public void WhoAsksForMuchWaitsMoreAndAnAbsenceSavesUpNothing()
    {
        var queue = new FairQueue<string>();
        foreach (var one in (string[])["dear", "cheap"])
            queue.Add(one);
        Assert.InRange(Turns(220).Count(one => one == "cheap"), 195, 205);

        // A newcomer is served at once, though "dear" was there before; afterwards it gets no more than its share.
        queue.Add("late");
        var turns = Turns(210);
        Assert.Contains("late", turns[..3]);
        Assert.InRange(turns.Count(one => one == "late"), 95, 105);

        List<string> Turns(int count)
        {
            var served = new List<string>();
            for (var turn = 0; turn < count; turn++)
            {
                var next = queue.Take();
                queue.Charge(next, next == "dear" ? 10 : 1);
                queue.Add(next);
                served.Add(next);
            }
            return served;
        }
    }
}
