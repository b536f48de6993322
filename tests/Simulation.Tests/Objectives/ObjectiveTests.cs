using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Objectives;

public sealed unsafe class ObjectiveTests
{
    private readonly TestArena _arena = new();

    public ObjectiveTests()
    {
        _arena.Tier.Characters =
        [
            Enabled(CharacterSubType.Nexus), Enabled(CharacterSubType.ShieldGenerator), Enabled(CharacterSubType.Gate),
        ];
        _arena.AddPlayer(Team.Blue);
        _arena.AddPlayer(Team.Red);
        var layout = _arena.Layout;
        var stats = new CharacterLevelStats { MaxHealth = 50, ShapeConfig = ShapeConfig.Circle(1) };
        layout.BlueNexusData = layout.RedNexusData = _arena.Add(new NexusData { defaultStats = stats });
        layout.BlueShieldGeneratorData = layout.RedShieldGeneratorData = _arena.Add(new ShieldGeneratorData { defaultStats = stats });
        layout.BlueGateData = layout.RedGateData = _arena.Add(new GateData { defaultStats = stats });
        (layout.BlueNexusLocation, layout.RedNexusLocation) = (TestArena.At(-30, 0), TestArena.At(30, 0));
        (layout.BlueShieldGeneratorLocation, layout.RedShieldGeneratorLocation) = (TestArena.At(-25, 10), TestArena.At(25, 10));
        layout.BlueGateLocations = [TestArena.At(-10, 0), TestArena.At(-10, 10)];
        layout.RedGateLocations = [TestArena.At(10, 0), TestArena.At(10, 10)];
        layout.BlueHealZone = new() { Position = new(-20, 0), Shape = ShapeConfig.Box(10, 6) };
        layout.RedHealZone = new() { Position = new(20, 0), Shape = ShapeConfig.Box(10, 6) };
    }

    [Fact]
    public void AFallenGeneratorOpensItsTeamsGatesAndNexusAndAFallenNexusEndsTheMatch()
    {
        var frame = _arena.Play();
        ref var structures = ref frame.Global->ObjectiveController;
        EntityRefContainer[] blue = [structures.BlueNexus, structures.BlueMiddleGate, structures.BlueBottomGate];
        EntityRefContainer[] red = [structures.RedNexus, structures.RedMiddleGate, structures.RedBottomGate];
        Assert.All([.. blue, .. red], protectedOne => Assert.True(frame.GetCharacter(protectedOne)->CharacterStatus.CannotBeAttacked));

        Destroy(structures.BlueShieldGen);
        Assert.Single(_arena.Raised<EventOnShieldGenDestroyed>());
        Assert.All(blue, open => Assert.False(frame.GetCharacter(open)->CharacterStatus.CannotBeAttacked));
        Assert.All(red, closed => Assert.True(frame.GetCharacter(closed)->CharacterStatus.CannotBeAttacked));

        Destroy(structures.BlueMiddleGate);
        Assert.False(frame.GetCharacter(structures.BlueMiddleGate)->DynamicBody.Enabled);
        Assert.Equal(GameState.Running, frame.Global->GameController.State);

        Destroy(structures.BlueNexus);
        Assert.Equal(GameState.Ended, frame.Global->GameController.State);
        Assert.Equal(Team.Red, Assert.Single(_arena.Raised<EventOnGameEnded>()).WinningTeam);
    }

    [Fact]
    public void WithoutGeneratorsEverythingCanBeAttackedFromTheStart()
    {
        _arena.Tier.Characters = [Enabled(CharacterSubType.Nexus), Enabled(CharacterSubType.Gate)];
        var frame = _arena.Play();
        Assert.False(frame.GetCharacter(frame.Global->ObjectiveController.RedNexus)->CharacterStatus.CannotBeAttacked);
        Assert.False(frame.GetCharacter(frame.Global->ObjectiveController.RedMiddleGate)->CharacterStatus.CannotBeAttacked);
        Assert.True(frame.Global->ObjectiveController.RedShieldGen.IsNull);
    }

    [Theory]
    [InlineData(-20, 2, true)]
    [InlineData(-15, 0, false)]
    [InlineData(20, 0, false)]
    public void OnlyTheOwnHealZoneCountsAndItsEdgeLiesOutside(int x, int y, bool isInside)
    {
        _arena.Play();
        _arena.HeroOf(0)->Transform2D.Position = new(x, y);
        _arena.Tick();
        Assert.Equal(isInside, _arena.HeroOf(0)->CharacterStatus.InHealZone);
    }

    private void Destroy(EntityRefContainer reference)
    {
        var structure = _arena.Frame.GetCharacter(reference);
        _arena.Frame.ReleaseEvents();
        structure->CharacterData.CharacterDamaged(_arena.Frame, structure, _arena.HeroOf(1)->EntityRef, 1000, null, ignoreArmor: true);
    }

    private static EntityEnabled Enabled(CharacterSubType type) => new() { isEnabled = true, type = type };
}
