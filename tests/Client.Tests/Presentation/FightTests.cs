using System.Numerics;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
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
        // The shot bursts at the height of the enemy's chest, and not on the ground below it.
        Until(() => Objects.FindAll<TimedPrefabEffect>().Exists(burst => burst.Name == "HitLead"
            && Vector3.Distance(burst.Transform.Position, ViewOf(enemy).Transform.Position + new Vector3(0, 1.25f, 0)) < 1), 5);
        Assert.True(reticle.IsActive);
        Assert.True(IsMarked(ViewOf(enemy)));

        // Into the brush beside the lane.
        enemy->Transform2D.Position = new(-13, 6);
        Until(() => !ViewOf(enemy).IsVisible, 5);
        Frames(1);
        Assert.False(reticle.IsActive);
        Assert.False(IsMarked(ViewOf(enemy)));
    }

    [Fact]
    public void TheWildBossGivesWayToTheTamedOneAtOnceAndComesBackAsNobodysTarget()
    {
        Open("tracker");
        var boss = Foe("wild-tyrant");
        var view = ViewOf(boss);
        Assert.True(view.characterGraphic!.ActiveSelf);
        Hero->Transform2D.Position = boss->Transform2D.Position - new FPVector2(5, 0);
        Devices.PressKey(Key.Space);
        Until(() => IsMarked(view), 5);
        Devices.ReleaseKey(Key.Space);
        Kill(boss, Hero);
        Assert.False(view.characterGraphic.ActiveSelf);

        Frames(10);
        (Hero->IsAutoAttacking, Hero->Target) = (false, EntityRefContainer.Null);
        boss->CharacterData.CharacterRespawned(LockstepGame.Frame!, boss);
        Until(() => view.characterGraphic.ActiveSelf, 1);
        Assert.False(IsMarked(view));
    }

    [Fact]
    public void AMatchEndsInItsFlightAlsoWhenATargetHadItsOutline()
    {
        Open("tracker");
        AttackTargetReticle.SetAttackTarget.Invoke(ViewOf(Foe("nexus")).Transform);
        Frames(1);
        AttackTargetReticle.SetAttackTarget.Invoke(null);
        Frames(1);
        Kill(Foe("nexus"), Hero);
        Frames(1);
        Assert.True(Objects.Find<CutsceneController>()?.cutsceneCamera.Enabled);
    }

    [Theory]
    [InlineData("duskraptor")]
    [InlineData("tracker")]
    public void AHeadLooksWhereItsHeroIsSteeredBeforeTheBodyHasTurned(string hero)
    {
        Open(hero);
        Devices.PressKey(Key.D);
        Seconds(1);
        Devices.ReleaseKey(Key.D);
        Devices.PressKey(Key.W);
        Frames(8);
        var view = ViewHelper.localPlayerView!;
        Assert.InRange(view.Transform.Forward.Z, 0.1f, 0.9f);
        Assert.True(view.TargetMap!.Targets[EffectTarget.Mouth].Forward.Z > view.Transform.Forward.Z + 0.2f);
    }

    /// <summary>Outlines are drawn around surfaces with this tag.</summary>
    private static bool IsMarked(CharacterView view) => view.MainRenderer!.SharedMaterial!.GetTag("Mask") == "Enable";
}
