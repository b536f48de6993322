using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests;

/// <summary>Doors, lids and banners: clips that move objects, alone or in a timeline.</summary>
public sealed class ObjectMovementTests : EngineTest
{
    private readonly SceneObject _chest;
    private readonly Transform _lid;
    private readonly ClipPlayer _player;

    public ObjectMovementTests()
    {
        _chest = new SceneObject("Chest");
        _lid = new SceneObject("Lid", _chest.Transform).Transform;
        _lid.LocalPosition = new(0, 1, 0);
        _player = _chest.AddComponent<ClipPlayer>();
        _player.Clips = AnimatorController.Parse("chest", """
            clip Open 2 hold
              at 1
                Lid turn -90 0 0 move 0 .5 0
              call OnAnimationEnded wide
            """);
    }

    [Fact]
    public void AClipMovesWhatIsBelowAndReportsItsEnd()
    {
        var listener = _chest.AddComponent<Listener>();
        Assert.False(_player.Play("Close"));
        Assert.True(_player.Play("Open"));
        Step(10);
        Assert.True(_player.IsPlaying);
        Assert.Equal(1.25f, _lid.LocalPosition.Y, 0.01f);
        Step(11);
        Assert.False(_player.IsPlaying);
        Assert.Equal(1.5f, _lid.LocalPosition.Y, 0.001f);
        Assert.Equal(90, Rotations.Angle(_lid.LocalRotation, Quaternion.Identity), 0.1f);
        Assert.Equal(["wide"], listener.Ends);
        _player.Rewind();
        Assert.Equal(1, _lid.LocalPosition.Y, 0.001f);
    }

    [Fact]
    public void ATrackMayJumpToTheEndOfItsClip()
    {
        var timeline = _chest.AddComponent<Timeline>();
        var movement = _chest.AddComponent<MovementTrack>();
        (movement.Target, movement.Clips) = (_chest, [new() { Start = 1, End = 5, Name = "Open" }]);
        var skip = _chest.AddComponent<SkipTrack>();
        skip.Clips = [new() { Start = 1, End = 4 }];
        Step(30);
        Assert.Equal(1.25f, _lid.LocalPosition.Y, 0.01f);
        skip.Skips = true;
        Step(2);
        Assert.Equal(4.1f, timeline.Time, 0.001f);
        Step(10);
        Assert.False(timeline.IsPlaying);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALoopGoesOnEvenlyAfterDays(bool hasStates)
    {
        var clips = AnimatorController.Parse("lid", """
            clip Breathe 4 loop
              at 0
                Lid move 0 0 0
              at .5
                Lid move 0 1 0
            state Breathe
            """);
        if (hasStates)
            _chest.AddComponent<Animator>().Controller = clips;
        else
        {
            _player.Clips = clips;
            _player.Play("Breathe");
        }
        GameLoop.Step(4 * 50_000);
        Assert.Equal(1, _lid.LocalPosition.Y, 0.01f);
        for (var frame = 0; frame < 2 * 144; frame++)
            GameLoop.Step(1 / 144f);
        Assert.Equal(2, _lid.LocalPosition.Y, 0.01f);
    }

    private sealed class SkipTrack : TimelineTrack
    {
        public bool Skips { get; set; }

        protected override void ProcessClip(Timeline timeline, TimelineClip clip)
        {
            if (Skips)
                timeline.Time = MathF.Min(clip.End, timeline.Duration);
        }
    }

    private sealed class Listener : Behaviour
    {
        public List<string> Ends { get; } = [];

        public void OnAnimationEnded(string how) => Ends.Add(how);
    }
}
