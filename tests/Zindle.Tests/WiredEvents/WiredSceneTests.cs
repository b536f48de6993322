using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.Events;

namespace Thornmaw.Zindle.Tests.WiredEvents;

public sealed class WiredSceneTests : EngineTest
{
    private const string Street = """
        <Scene>
          <Object Name="Crier">
            <Crier News="the gate has fallen">
              <Wire Event="OnNews" Target="#Board" Method="Post"><Argument Value="7" /><Argument FromEvent="0" /></Wire>
              <Wire Event="OnNews" Target="#Board" Method="Reader" Argument="#Crier" />
            </Crier>
          </Object>
          <Object Name="Board"><NewsBoard /></Object>
        </Scene>
        """;

    private readonly ContentFolder _content = new();

    public override void Dispose()
    {
        _content.Dispose();
        base.Dispose();
    }

    [Fact]
    public void ASceneFileHandsOverFixedAndPassedValues()
    {
        _content.Write("scenes/Street.xml", Street);
        Scenes.Load("Street");
        Step(2);
        var board = Objects.Find<NewsBoard>()!;
        Assert.Equal("7: the gate has fallen", board.Notice);
        Assert.Same(Objects.Find<Crier>()!.SceneObject, board.Reader);
    }
}

public sealed class Crier : Behaviour
{
    public string News = "";
    public StringEvent OnNews = new();

    protected override void OnFirstFrame() => OnNews.Invoke(News);
}

public sealed class NewsBoard : Behaviour
{
    public string Notice { get; private set; } = "";

    public SceneObject? Reader { get; set; }

    public void Post(int number, string text) => Notice = $"{number}: {text}";
}
