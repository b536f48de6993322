using CsCheck;
using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

public sealed class PathSearchTests
{
    private readonly PathSearch _search = new();

    /// <summary>Grids with random holes, in which a simple flood fill gives the true length to compare with.</summary>
    [Fact]
    public void PathsAreTheShortestThatTheNodesAllow() =>
        Gen.Bool.Array[100].Select(Gen.Int[0, 99], Gen.Int[0, 99]).Sample((holes, start, end) =>
        {
            holes[start] = holes[end] = false;
            var nodes = Net(10, holes);
            var expected = Lengths(nodes, start)[end];

            Assert.True(_search.Find(nodes, start, end, avoidBossArea: false));
            if (expected == long.MaxValue)
            {
                Assert.DoesNotContain(end, _search.Path);
                return;
            }

            var (length, last) = (0L, start);
            foreach (var node in _search.Path)
            {
                Assert.Contains(node, nodes[last].Neighbors);
                length += Distance(nodes, last, node);
                last = node;
            }

            Assert.Equal((end, expected), (last, length));
        }, threads: 1);

    [Fact]
    public void TheBossAreaIsWalkedAroundOnRequest()
    {
        var nodes = Net(5, new bool[25]);
        nodes[12].isCenterBossArea = true;
        Assert.True(_search.Find(nodes, 10, 14, avoidBossArea: false));
        Assert.Equal([11, 12, 13, 14], _search.Path);
        Assert.True(_search.Find(nodes, 10, 14, avoidBossArea: true));
        Assert.DoesNotContain(12, _search.Path);
        Assert.Equal(14, _search.Path[^1]);
    }

    [Theory]
    [InlineData(511, true)]
    [InlineData(512, false)]
    public void LongSearchesGiveUp(int steps, bool found)
    {
        var chain = Enumerable.Range(0, 600)
            .Select(i => new PathNode { ID = i, Position = new FPVector2(i, 0), Neighbors = i < 599 ? [i + 1] : [] }).ToArray();
        Assert.Equal(found, _search.Find(chain, 0, steps - 1, avoidBossArea: false));
    }

    private static PathNode[] Net(int side, bool[] holes) => [.. Enumerable.Range(0, side * side).Select(i => new PathNode
    {
        ID = i,
        Position = new FPVector2(i % side * 4, i / side * 4),
        Neighbors = holes[i] ? [] : [.. new[] { (1, 0), (0, 1), (-1, 0), (0, -1), (1, 1), (-1, 1), (1, -1), (-1, -1) }
            .Select(way => (Column: i % side + way.Item1, Row: i / side + way.Item2))
            .Where(next => next.Column >= 0 && next.Column < side && next.Row >= 0 && next.Row < side)
            .Select(next => next.Row * side + next.Column)
            .Where(next => !holes[next])],
    })];

    private static long[] Lengths(PathNode[] nodes, int start)
    {
        var lengths = new long[nodes.Length];
        Array.Fill(lengths, long.MaxValue);
        lengths[start] = 0;
        for (var changed = true; changed;)
        {
            changed = false;
            for (var i = 0; i < nodes.Length; i++)
            {
                foreach (var next in lengths[i] == long.MaxValue ? [] : nodes[i].Neighbors)
                {
                    var length = lengths[i] + Distance(nodes, i, next);
                    changed |= length < lengths[next];
                    lengths[next] = Math.Min(lengths[next], length);
                }
            }
        }

        return lengths;
    }

    private static long Distance(PathNode[] nodes, int a, int b) => FPVector2.Distance(nodes[a].Position, nodes[b].Position).RawValue;
}
