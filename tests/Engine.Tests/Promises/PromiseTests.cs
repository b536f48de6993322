using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class PromiseTests : EngineTest
{
    [Fact]
    public void ContinuationsRunInOrderInsideTheSettlingCall()
    {
        var promise = new Promise<int>("price");
        promise.Then(value => Trace.Add($"a{value}")).Done(() => Trace.Add("after a"));
        promise.Done(value => Trace.Add($"b{value}"));
        Trace.Add("before");
        promise.Resolve(7);
        Trace.Add("after");
        promise.Done(value => Trace.Add($"late{value}"));
        Trace.Add("end");
        Assert.Equal(["before", "a7", "after a", "b7", "after", "late7", "end"], Trace);
        Assert.Throws<InvalidOperationException>(() => promise.Reject(new("too late")));
        Assert.Null(promise.Error);
    }

    [Fact]
    public void AFailureSkipsToTheNearestHandler()
    {
        var start = new Promise();
        start.Then(() => throw new InvalidOperationException("broken"))
            .Then(() => Trace.Add("skipped"))
            .Finally(() => Trace.Add("finally"))
            .Catch(error => Trace.Add(error.Message))
            .Then(() => Trace.Add("goes on"))
            .Done();
        start.Resolve();
        Assert.Equal(["finally", "broken", "goes on"], Trace);

        Promise.Rejected(new InvalidOperationException("unheard")).Then(() => Trace.Add("never")).Done();
        Assert.Contains("unheard", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void StepsJoinAllInTurnOrAsTheFirst()
    {
        var (a, b) = (new Promise(), new Promise());
        Promise.All(a, b).Done(() => Trace.Add("all"));
        Promise.Race(a, b).Done(() => Trace.Add("race"));
        Promise.Sequence(() => Step("first", a), () => Step("second", b)).Done(() => Trace.Add("sequence"));
        a.Resolve();
        b.Resolve();
        Assert.Equal(["first", "race", "second", "all", "sequence"], Trace);

        Promise Step(string name, Promise promise)
        {
            Trace.Add(name);
            return promise;
        }
    }

    [Fact]
    public void ValuesOfAllPromisesComeInTheirOrder()
    {
        var (a, b) = (new Promise<int>(), new Promise<int>());
        Promise<int>.All(a, b).Then(values => string.Join(" ", values)).Done(Trace.Add);
        b.Resolve(2);
        a.Resolve(1);
        Assert.Equal(["1 2"], Trace);
    }
}
