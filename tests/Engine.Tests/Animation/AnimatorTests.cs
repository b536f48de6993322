using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class AnimatorTests : IDisposable
{
    private const string Figure =
        """
        detail 24
        colour hide #40A060
        bone hips 0 1 0
        ball hips .2 hide
        bone chest of hips 0 1.3 0
        ball chest .2 hide
        both bone thigh of hips .2 .95 0
        limb thigh .2 .5 .1 .1 hide
        both bone shin of thigh .2 .5 .1
        limb shin .2 .1 0 .1 hide
        both bone foot of shin .2 .1 0
        ball foot .1 hide
        """;

    private const string Steering =
        """
        clip Idle 2 loop
          step foot.R
          step foot.L
        clip Run .5 loop
          step foot.R reach .9 lift .3 ground .4
          step foot.L reach .9 lift .3 ground .4 after .5
        clip Blow 1
          call Hit hard at .5
          at .5
            chest turn 90 0 0
        clip Fall 1 hold
          at 1
            hips turn 0 0 90
        float MoveSpeed
        bool IsDead
        trigger Attack
        state Move blend MoveSpeed Idle 0 Run 1
        state Fall
          behaviour Recorder Note=fell
        go any Fall when IsDead over 0
        go Fall Move when not IsDead over 0
        layer Upper from chest
        state Blow
        go any Blow when Attack over 0
        go Blow Nothing at 1 over .1
        """;

    private readonly Animator _animator;
    private readonly Skeleton _skeleton;
    private readonly Listener _listener;

    public AnimatorTests()
    {
        GameLoop.Reset();
        Recorder.Heard.Clear();
        var figure = new SceneObject("figure");
        var renderer = figure.AddComponent<SkinnedMeshRenderer>();
        renderer.Show(Bodies.Sculpt("figure", Figure));
        _skeleton = renderer.Skeleton!;
        _listener = figure.AddComponent<Listener>();
        _animator = figure.AddComponent<Animator>();
        _animator.Controller = AnimatorController.Parse("test", Steering);
    }

    public void Dispose() => GameLoop.Reset();

    [Theory]
    [InlineData(1, 4, 0)]
    [InlineData(0.5f, 1.5f, 0)]
    [InlineData(1, 3, 90)]
    public void FeetStandStillOnTheGroundWhileTheBodyRuns(float moveSpeed, float metresASecond, float heading)
    {
        _animator.SetFloat("MoveSpeed", moveSpeed);
        var way = new Vector3(MathF.Sin(heading * MathF.PI / 180), 0, MathF.Cos(heading * MathF.PI / 180));
        var (foot, last, stood) = (_skeleton.Body.BoneIndex("foot.R"), Vector3.Zero, 0);
        for (var frame = 0; frame < 240; frame++)
        {
            _animator.Transform.Position += way * metresASecond / 60;
            GameLoop.Step(1 / 60f);
            var place = _animator.Transform.TransformPoint(_skeleton.PlaceOf(foot));
            var stands = place.Y < 0.1005f && last.Y < 0.1005f;
            if (frame > 60 && stands)
            {
                stood++;
                Assert.True(Vector3.Distance(place, last) < 0.004f, $"slid {Vector3.Distance(place, last) * 100:0.0} cm in frame {frame}");
            }
            last = place;
        }
        Assert.InRange(stood, 40, 120);
    }

    [Fact]
    public void ABlowCoversTheChestOnlyAndCallsItsMethodOnce()
    {
        _animator.SetTrigger("Attack");
        Assert.True(_animator.GetState(1).IsName("Blow"));
        Assert.True(_animator.GetState(0).IsName("Move"));

        Run(0.5f);
        Assert.Equal(90, Rotations.Angle(_skeleton.RotationOf(_skeleton.Body.BoneIndex("chest")), Quaternion.Identity), 2f);
        Assert.Equal(0, Rotations.Angle(_skeleton.RotationOf(0), Quaternion.Identity), 0.1f);

        Run(1);
        Assert.True(_animator.GetState(1).IsName("Nothing"));
        Assert.Equal(["hard"], _listener.Hits);
    }

    [Fact]
    public void DeathHoldsUntilItIsTakenBack()
    {
        _animator.SetBool("IsDead", true);
        Run(3);
        Assert.True(_animator.GetState().IsName("Fall"));
        Assert.Equal(90, Rotations.Angle(_skeleton.RotationOf(0), Quaternion.Identity), 0.5f);
        _animator.SetBool("IsDead", false);
        Run(0.1f);
        Assert.True(_animator.GetState().IsName("Move"));
        Assert.Equal(["fell enter", "fell exit"], Recorder.Heard);
    }

    [Theory]
    [InlineData("state Jump", "line 1: there is no clip 'Jump' above this line")]
    [InlineData("clip A 1\n  at 2", "line 2: the time of the pose is a part of the clip's length, from 0 to 1, not 2")]
    [InlineData("clip A 1\nstate A\ngo A A when Hurry", "line 3: there is no parameter 'Hurry' above this line")]
    [InlineData("clip A 1\nstate A\n  behaviour Recorder Loud=yes", "line 3: Recorder has no field 'Loud'")]
    public void AMistakeIsNamedWithItsLine(string text, string complaint) =>
        Assert.Equal($"x {complaint}.", Assert.Throws<InvalidDataException>(() => AnimatorController.Parse("x", text, "x")).Message);

    private static void Run(float seconds)
    {
        for (var i = 0; i < seconds * 100; i++)
            GameLoop.Step(0.01f);
    }

    private sealed class Listener : Behaviour
    {
        public List<string> Hits { get; } = [];

        public void Hit(string how) => Hits.Add(how);
    }
}

public sealed class Recorder : StateBehaviour
{
    public static readonly List<string> Heard = [];

    public string Note = "";

    public override void OnStateEnter(Animator animator, AnimatorStateInfo state) => Heard.Add(Note + " enter");

    public override void OnStateExit(Animator animator, AnimatorStateInfo state) => Heard.Add(Note + " exit");
}
