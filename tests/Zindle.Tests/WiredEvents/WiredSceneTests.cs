using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.Collections;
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

    [Fact]
    public void ATemplateWithListenersAndADictionaryIsWrittenAndReadBackEqual()
    {
        _content.Write("Square.xml", """
            <Template>
              <Crier News="rain">
                <Voices><keys>rain; sun</keys><values>0 0, 1 1; 0 1, 2 0</values></Voices>
                <Wire Event="OnNews" Target="#Board" Method="Post"><Argument Value="7" /><Argument FromEvent="0" /></Wire>
              </Crier>
              <Object Name="Board"><NewsBoard /></Object>
            </Template>
            """);
        var written = ObjectWriter.Write(Resources.Load<SceneObject>("Square")!);
        _content.Write("Again.xml", written);
        var again = Resources.Load<Crier>("Again")!;
        Assert.Equal(written.Replace("Square", "Again"), ObjectWriter.Write(again).Replace("Square", "Again"));

        var copy = again.Instantiate();
        Step();
        Assert.Equal("7: rain", copy.SceneObject.GetComponentInChildren<NewsBoard>()!.Notice);
        Assert.Equal("", again.Transform.Find("Board")!.GetComponent<NewsBoard>()!.Notice);
        Assert.Equal(0.5f, copy.Voices["sun"].Evaluate(1));
    }
}

public sealed class Crier : Behaviour
{
    public string News = "";
    public VoiceMap Voices = new();
    public StringEvent OnNews = new();

    protected override void OnFirstFrame() => OnNews.Invoke(News);
}

[Storable]
public sealed class VoiceMap() : SerializableDictionary<string, Curve>("Key", "Value", "New Key");

public sealed class NewsBoard : Behaviour
{
    public string Notice { get; private set; } = "";

    public SceneObject? Reader { get; set; }

    public void Post(int number, string text) => Notice = $"{number}: {text}";
}
