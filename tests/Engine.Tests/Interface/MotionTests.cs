using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class MotionTests : IDisposable
{
    private readonly Screen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void AClipMovesAndFadesFromWhereTheObjectIsAndCallsItsMethodAtTheEnd()
    {
        var number = _screen.Add<Number>(300, 200, 100, 50);
        var group = number.SceneObject.AddComponent<CanvasGroup>();
        group.Alpha = 0.5f;
        var player = number.SceneObject.AddComponent<ClipPlayer>();
        player.Clips = Resources.Load<AnimatorController>("animation/interface");
        Assert.True(player.Play("Damage"));
        for (var i = 0; i < 17; i++)
            _screen.Step(0.05f);
        Assert.True(player.IsPlaying && number.Despawned == 0);
        Assert.InRange(group.Alpha, 0.001f, 0.2f);

        _screen.Step(0.1f);
        Assert.Equal((false, 1, 0), (player.IsPlaying, number.Despawned, group.Alpha));
        Assert.Equal(new Vector2(320, 292), number.RectTransform.AnchoredPosition);
        player.Sample("Shake", 1);
        Assert.Equal((new Vector2(300, 200), 0.5f), (number.RectTransform.AnchoredPosition, group.Alpha));
    }

    private sealed class Number : InterfaceBehaviour
    {
        public int Despawned;

        public void Despawn() => Despawned++;
    }
}
