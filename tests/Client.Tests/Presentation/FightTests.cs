using System.Numerics;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed unsafe class FightTests : PlayedMatch
{
    [Fact]
    public void AShotBurstsOnTheBodyAndItsTargetIsMarkedUntilItHides()
    {
        Open("tracker");
        Hero->Transform2D.Position = new(-20, 1);
        var enemy = Face(5, 0);
        var reticle = Objects.Find<AttackTargetReticle>()!;
        Seconds(0.5f);
        enemy->Transform2D.Position = Hero->Transform2D.Position + new FPVector2(5, 0);
        Devices.PressKey(Key.Space);
        // At the height of a chest, and not where the two circles met.
        Until(() => Objects.FindAll<TimedPrefabEffect>().Exists(burst => burst.Name == "HitLead"
            && Vector3.Distance(burst.Transform.Position, ViewOf(enemy).Transform.Position + new Vector3(0, 1.25f, 0)) < 1), 5);
        Assert.True(reticle.IsActive);
        Assert.Equal("Enable", Mark());

        // Into the brush beside the lane.
        enemy->Transform2D.Position = new(-13, 6);
        Until(() => !ViewOf(enemy).IsVisible, 5);
        Frames(1);
        Assert.False(reticle.IsActive);
        Assert.NotEqual("Enable", Mark());

        // What the outline looks for.
        string Mark() => ViewOf(enemy).MainRenderer!.SharedMaterial!.GetTag("Mask");
    }

    [Fact]
    public void TheWildBossGivesWayToTheTamedOneAtOnce()
    {
        Open("tracker");
        var boss = Foe("wild-tyrant");
        var view = ViewOf(boss);
        Assert.True(view.characterGraphic!.ActiveSelf);
        Kill(boss, Hero);
        Assert.False(view.characterGraphic.ActiveSelf);
    }
}
