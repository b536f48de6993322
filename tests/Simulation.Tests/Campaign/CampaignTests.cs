using Thornmaw.Lockstep;
using Thornmaw.Simulation.Campaign.Editor;
using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Campaign;

public sealed unsafe class CampaignTests
{
    private readonly TestArena _arena = new();

    [Fact]
    public void OneStepRunsInATickAndTheEndIsAnnouncedAfterTheLast()
    {
        Play("""{}, { "actionInputs": ["DisablePlayerInput"] }, { "actionInputs": ["EnablePlayerInput"] }""");
        // The first step ran in the tick in which play began.
        _arena.Tick();
        Assert.Single(_arena.Raised<EventOnDisablePlayerInput>());
        Assert.Empty(_arena.Raised<EventOnEnablePlayerInput>());
        _arena.Tick();
        Assert.Single(_arena.Raised<EventOnEnablePlayerInput>());
        Assert.Empty(_arena.Raised<EventCampaignFinished>());
        _arena.Tick();
        Assert.Single(_arena.Raised<EventCampaignFinished>());
        _arena.Tick(10);
        Assert.Empty(_arena.Raised<EventCampaignFinished>());
    }

    /// <summary>The client holds the button down until it hears that the script went on, which takes some ticks.</summary>
    [Fact]
    public void OnePressTurnsOnePageHoweverLongItTakesToLetGo()
    {
        const string page = """{ "scorerInputs": ["WaitForContinue"], "actionInputs": ["SetClearContinue"] }""";
        Play($"{{}}, {page}, {page}, {page}, {page}");
        _arena.Tick(200);
        Assert.Equal(1, Step);
        foreach (var next in new[] { 2, 3, 4 })
        {
            _arena.Inputs[0] = new Input { CampaignInput = new() { Continue = true } };
            _arena.Tick(20);
            Assert.Equal(next, Step);
            _arena.Inputs[0] = default;
            _arena.Tick(20);
        }
    }

    [Fact]
    public void ThePlayerIsSentToAPlaceAndMayBeThereAlready()
    {
        Play("""
            { "actionInputs": [{ "type": "SetMovementTargetLocation", "positionInput": [5, 5] }] },
            { "scorerInputs": ["WaitToReachLocation"], "actionInputs": [{ "type": "SetMovementTargetLocation", "positionInput": [5, 6] }] },
            { "scorerInputs": ["WaitToReachLocation"] }
            """);
        _arena.Tick(100);
        Assert.Equal(1, Step);
        _arena.HeroOf(0)->Transform2D.Position = new(5, 5);
        _arena.Tick(100);
        Assert.Equal(2, Step);
        _arena.HeroOf(0)->Transform2D.Position.Y = FP.Parse("5.1");
        _arena.Tick();
        Assert.Equal(3, Step);
    }

    [Theory]
    [InlineData("WaitToReachLocation", "1", "0.99")]
    [InlineData("WaitToReachLight", "2.5", "2.49")]
    public void APlaceIsReachedWithinItsRadius(string condition, string tooFar, string near)
    {
        Play($$"""
            { "actionInputs": [{ "type": "SetMovementTargetLocation", "positionInput": [5, 5] }] }, { "scorerInputs": ["{{condition}}"] }
            """);
        _arena.HeroOf(0)->Transform2D.Position = new(5 + FP.Parse(tooFar), 5);
        _arena.Tick(3);
        Assert.Equal(1, Step);
        _arena.HeroOf(0)->Transform2D.Position = new(5 + FP.Parse(near), 5);
        _arena.Tick();
        Assert.Equal(2, Step);
    }

    /// <summary>In any other mission, players may attack the generators whenever they like.</summary>
    [Theory]
    [InlineData("Closest", false)]
    [InlineData("NextStructure", true)]
    public void GeneratorsAreShieldedWhereTheScriptMarksThemInTheirTurn(string marks, bool isShielded)
    {
        _arena.Tier.Characters = [new() { isEnabled = true, type = CharacterSubType.ShieldGenerator }];
        _arena.Layout.BlueShieldGeneratorData = _arena.Layout.RedShieldGeneratorData =
            _arena.Add(new ShieldGeneratorData { defaultStats = new() { MaxHealth = 100, ShapeConfig = ShapeConfig.Circle(1) } });
        _arena.Layout.RedShieldGeneratorLocation = TestArena.At(20, 10);
        Play($$"""
            { "scorerInputs": ["WaitForContinue"] }, { "actionInputs": [{ "type": "SetKillTarget", "killTargetInput": "{{marks}}" }] }
            """);
        var generator = _arena.Frame.GetCharacter(_arena.Frame.Global->ObjectiveController.RedShieldGen);
        Assert.Equal(isShielded, (bool)generator->CharacterStatus.CannotBeAttacked);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheScriptEndsWithItsHeroAndWithTheMatch(bool heroDies)
    {
        Play("""{}, { "scorerInputs": ["WaitForContinue"] }""");
        if (heroDies)
        {
            _arena.HeroOf(0)->CharacterStatus.RespawnTimer = 5;
            _arena.HeroOf(0)->CharacterStatus.IsDead = true;
            _arena.Tick();
        }
        else
        {
            _arena.Frame.Signals.OnGameEnded(Team.Blue);
        }

        Assert.Single(_arena.Raised<EventCampaignFinished>());
    }

    private int Step
    {
        get
        {
            var scripts = _arena.Frame.GetAllCampaignEntities();
            return scripts.Next() ? scripts.Current->curIndex : -1;
        }
    }

    private void Play(string steps)
    {
        _arena.AddPlayer(Team.Blue);
        _arena.Config.isCampaignEnabled = true;
        _arena.Config.CampaignData = _arena.Add(MissionReader.Read(new ContentFile("mission.json", $$"""{ "steps": [{{steps}}] }""")));
        _arena.Play();
    }
}
