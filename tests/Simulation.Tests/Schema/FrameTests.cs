using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Schema;

public sealed unsafe class FrameTests
{
    private readonly TestArena _arena = new();

    [Fact]
    public void ADestroyedEntityStaysUntilTheEndOfTheTickAndItsHandleNeverResolvesAgain()
    {
        var frame = _arena.Start();
        var camp = frame.CreateCamp();
        camp->CampStatus.MobsAlive = 3;
        EntityRefCamp first = camp->EntityRef;
        Assert.Equal(2, first._version);

        frame.DestroyCamp(camp);
        frame.DestroyCamp(camp);
        Assert.True(frame.GetCamp(first) == camp && frame.IsDestroyed(first));
        frame.EndTick();
        Assert.True(frame.GetCamp(first) == null);
        // Another machine's input may name the empty slot as it is.
        Assert.True(frame.GetCamp(first with { _version = 3 }) == null);
        Assert.Equal(0, camp->CampStatus.MobsAlive);

        Assert.True(frame.CreateCamp() == camp);
        Assert.Equal(4, camp->EntityRef._version);
        Assert.True(frame.GetCamp(first) == null);
    }

    [Fact]
    public void AFullKindGivesNoMoreRecords()
    {
        var frame = _arena.Start();
        for (var i = 0; i < Ability.Capacity; i++)
            Assert.True(frame.CreateAbility() != null);
        Assert.True(frame.CreateAbility() == null);
    }

    [Fact]
    public void WalkingMeetsWhatIsCreatedOnTheWayInALaterSlotOnly()
    {
        var frame = _arena.Start();
        Camp* first = frame.CreateCamp(), second = frame.CreateCamp();
        frame.DestroyCamp(first);
        frame.EndTick();

        var visited = 0;
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            visited++;
            if (camps.Current != second)
                continue;
            frame.CreateCamp();
            frame.CreateCamp();
        }
        Assert.Equal(2, visited);
    }

    [Fact]
    public void AHandleConvertsToItsOwnKindOnly()
    {
        var camp = new EntityRef { _index = 5, _version = 3, _type = EntityTypes.Camp };
        EntityRefCamp typed = camp;
        Assert.Equal((5, 3), (typed._index, typed._version));
        Assert.Equal(EntityRefCharacter.None, (EntityRefCharacter)new EntityRef { _index = 5, _version = 3 });
        var error = Assert.Throws<InvalidCastException>(() => (EntityRefCharacter)camp);
        Assert.Equal("entity_ref can't be converted to EntityRefCharacter, it has type Camp", error.Message);
        Assert.False(new EntityRefContainer().IsType(EntityTypes.Character));
        Assert.True(new EntityRefContainer { Ref = camp }.IsType(EntityTypes.Camp));
    }

    [Fact]
    public void ACopiedFrameGoesOnExactlyLikeTheOriginal()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.AddPlayer(Team.Red);
        var frame = _arena.Play();
        var copy = _arena.CreateFrame();
        Assert.NotEqual(frame.CalculateChecksum(), copy.CalculateChecksum());
        copy.CopyFrom(frame);
        for (var tick = 0; tick < 20; tick++)
        {
            Assert.Equal(frame.CalculateChecksum(), copy.CalculateChecksum());
            foreach (var each in new[] { frame, copy })
            {
                each.Number++;
                each.SetPlayerInput(0, new() { Movement = FPVector2.Right });
                each.Simulate();
            }
        }
    }

    [Fact]
    public void TwoTextsOfFramesShowByNameWhatDiffers()
    {
        _arena.AddPlayer(Team.Blue);
        var frame = _arena.Play();
        var other = _arena.CreateFrame();
        other.CopyFrom(frame);
        other.GetCharacter(other.Global->GameController.AllPlayers[0])->CharacterStatus.Stats.AssistHelper.Hero[5].HeroDamageHappenTime = FP.Half;
        other.Global->GameController.State = GameState.Ended;
        Assert.Equal(
            ["GameController.State = Ended", "Character0.CharacterStatus.Stats.AssistHelper.Hero5.HeroDamageHappenTime = 0.5 (32768)"],
            other.DumpFrame().Split('\n').Except(frame.DumpFrame().Split('\n')));
    }

    [Fact]
    public void AHeldButtonIsPressedOnce()
    {
        var frame = _arena.Start();
        foreach (var (tick, isDown, isPressed) in new[] { (9, false, false), (10, true, true), (11, true, false), (12, true, false), (13, false, false) })
        {
            frame.Number = tick;
            frame.SetPlayerInput(2, new() { Ability0 = isDown, killstreakInput = new() { KillstreakButton = isDown } });
            var input = frame.GetPlayerInput(2);
            Assert.Equal((isDown, isPressed), (input->Ability0.IsDown, input->Ability0.WasPressed));
            Assert.Equal(isDown, input->killstreakInput.KillstreakButton.WasPressed);
        }
        Assert.Throws<ArgumentOutOfRangeException>("player", () => frame.SetPlayerInput(7, default));
    }

    [Fact]
    public void AnEventReachesTheListenersOfItsBaseClassFirst()
    {
        var frame = _arena.Start();
        var heard = new List<string>();
        EventCharacterEvent.OnRaised = raised => heard.Add("any " + raised.Character._index);
        EventOnCharacterDamaged.OnRaised = raised => heard.Add("damage " + raised.Damage);
        frame.Events.OnCharacterDamaged(new() { _index = 3 }, default, default, 7);
        frame.Events.OnCharacterDamaged(new() { _index = 3 }, default, default, 7);
        var last = frame.EventsHead!;
        last.Raise();
        (EventCharacterEvent.OnRaised, EventOnCharacterDamaged.OnRaised) = (null, null);

        Assert.Equal(["any 3", "damage 7"], heard);
        Assert.Equal(last.Next!.GetHashCode(), last.GetHashCode());
        frame.ReleaseEvents();
        frame.Events.OnCharacterDamaged(new() { _index = 4 }, default, default, 7);
        Assert.IsType<EventOnCharacterDamaged>(frame.EventsHead);
        Assert.Null(frame.EventsHead.Next);
    }

    [Fact]
    public void EqualConfigurationsHaveEqualHashes()
    {
        Assert.Equal(Create("Sam").GetHashCode(), Create("Sam").GetHashCode());
        Assert.NotEqual(Create("Sam").GetHashCode(), Create("Mia").GetHashCode());

        static RuntimeConfig Create(string name) => new() { Seed = 5, aiPlayers = [new() { Username = name }] };
    }
}
