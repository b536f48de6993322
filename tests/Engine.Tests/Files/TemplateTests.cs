using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class TemplateTests : EngineTest
{
    private const string Shop = """
        <Template Name="Shop" Active="false">
          <RectTransform LocalScale="2 2 2" />
          <Panel Title="#Title" Row="#Rows/Row[1]" Other="#Rows" Data="Data/Raptor" Size="3 4" velocity="2.5">
            <Fade>0 0, 0.5 2, 1 0</Fade>
            <Prices><_keys><Item>sword</Item><Item>shield</Item></_keys><Values>30; 45</Values></Prices>
            <Lines><Item Text="first" Label="#Title" /><Item Text="second" /></Lines>
            <Words />
            <Wire Event="OnClose" Target="#Rows" Method="Close" />
            <Wire Event="OnToggled" Target="#Rows" Method="Show" />
            <Wire Event="OnToggled" Target="#Title" Method="Text" Argument="pressed" />
            <Wire Event="OnClose" Target="#" Method="Paint"><Argument Value="#FF0000" /><Argument Value="#Title" /></Wire>
          </Panel>
          <Object Name="Title" Tag="Heading"><Label Text="Shop" Size="36" /></Object>
          <Object Name="Rows">
            <Panel Enabled="false" />
            <Object Name="Row" />
            <Object Name="Row" Layer="3"><Label Text="&lt;a &quot;b&quot;&#10; c" /></Object>
          </Object>
        </Template>
        """;

    private readonly ContentFolder _content = new();

    public TemplateTests()
    {
        _content.Write("Ui/Shop.xml", Shop);
        _content.Write("Data/Raptor.xml", """<TunedData Health="250" Body="Ui/Shop" Next="Data/Raptor" />""");
    }

    public override void Dispose()
    {
        _content.Dispose();
        base.Dispose();
    }

    [Fact]
    public void ACopyPointsIntoItself()
    {
        var template = Resources.Load<Panel>("Ui/Shop")!;
        Assert.Same(template, Resources.Load<SceneObject>("Ui/Shop")!.GetComponent<Panel>());
        Assert.Empty(Scenes.Active.Roots);

        var copy = template.Instantiate();
        Assert.Equal(["after, 2 prices"], copy.Calls);
        copy.SceneObject.SetActive(true);
        var rows = copy.Other!;
        Assert.NotSame(template.Other, rows);
        Assert.Same(copy.Transform, rows.Transform.Parent);
        Assert.Same(copy.Transform.Find("Title"), copy.Title!.Transform);
        Assert.Same(rows.Transform.Children[1].SceneObject, copy.Row);
        Assert.Same(copy.Title, copy.Lines[0].Label);
        Assert.Null(copy.Lines[1].Label);
        Assert.Same(template.Data, copy.Data);
        Assert.Equal((45, 2.5f, new Vector2(3, 4), 2f), (copy.Prices["shield"], copy.Pace, copy.Size, copy.Fade.Evaluate(0.5f)));

        template.Calls.Clear();
        copy.Calls.Clear();
        rows.Calls.Clear();
        copy.OnClose.AddListener(() => copy.Calls.Add("by code"));
        copy.OnClose.Invoke();
        copy.OnToggled.Invoke(true);
        Assert.Equal(["close", "show True"], rows.Calls);
        Assert.Equal(["paint #FF0000 Title", "by code"], copy.Calls);
        Assert.Equal(("pressed", "Shop"), (copy.Title.Text, template.Title!.Text));
        Assert.Empty(template.Calls);

        // A copy of a living object takes its present values and leaves listeners from code behind.
        copy.Prices["potion"] = 5;
        var second = copy.Instantiate(copy.Transform);
        Assert.Equal((5, "pressed"), (second.Prices["potion"], second.Title!.Text));
        second.Calls.Clear();
        second.OnClose.Invoke();
        Assert.Equal(["paint #FF0000 Title"], second.Calls);
        Assert.Single(copy.Calls, "by code");
    }

    [Fact]
    public void SettersRunInTheOrderOfTheClassAndNobodyHearsOfIt()
    {
        _content.Write("Ui/Dial.xml", """
            <Template><Panel Level="7" Highest="9"><Wire Event="OnToggled" Target="#" Method="Show" /></Panel></Template>
            """);
        var copy = Resources.Load<Panel>("Ui/Dial")!.Instantiate();
        Assert.Equal(7, copy.Level);
        Assert.DoesNotContain(copy.Calls, call => call.StartsWith("show", StringComparison.Ordinal));
        copy.Level = 20;
        Assert.Equal((9, "show True"), (copy.Level, copy.Calls[^1]));
    }

    [Fact]
    public void HelpersThatAComponentMadeStayBehind()
    {
        var panel = new SceneObject("panel").AddComponent<Panel>();
        var helper = new SceneObject("helper", panel.Transform) { IsHidden = true };
        panel.Title = new SceneObject("label", helper.Transform).AddComponent<Label>();
        var copy = panel.Instantiate();
        Assert.Empty(copy.Transform.Children);
        Assert.Null(copy.Title);
        Assert.DoesNotContain("label", ObjectWriter.Write(panel));
    }

    [Fact]
    public void WhatIsWrittenReadsBackEqual()
    {
        var first = ObjectWriter.Write(Resources.Load<SceneObject>("Ui/Shop")!);
        _content.Write("Ui/Again.xml", first);
        var again = Resources.Load<Panel>("Ui/Again")!;
        Assert.Equal(first, ObjectWriter.Write(again));
        Assert.Equal("<a \"b\"\n c", again.Row!.GetComponent<Label>()!.Text);
        Assert.Equal((0, 2, 3, false), (again.Words!.Length, again.Prices.Count, again.Row.Layer, again.SceneObject.ActiveSelf));

        var data = Resources.Load<TunedData>("Data/Raptor")!;
        Assert.True(data.IsReady);
        Assert.Same(data, data.Next);
        Assert.Equal("""<TunedData Name="Raptor" Health="250" Body="Ui/Shop" Next="Data/Raptor" />""", ObjectWriter.Write(data));
    }

    [Fact]
    public void ATemplateInsideAnotherIsChangedInPlace()
    {
        _content.Write("Ui/Mall.xml", """
            <Template>
              <Object Template="Ui/Shop" Name="Left" Active="true">
                <Panel Size="9 9" />
                <Object Name="Title"><Label Text="Left" /></Object>
                <Object Name="New" />
              </Object>
              <Object Template="Ui/Shop" Name="Right" />
            </Template>
            """);
        var mall = Resources.Load<SceneObject>("Ui/Mall")!;
        var (left, right) = (mall.Transform.Children[0].GetComponent<Panel>()!, mall.Transform.Children[1].GetComponent<Panel>()!);
        Assert.Equal(("Left", 36, 2.5f, 2), (left.Title!.Text, left.Title.Size, left.Pace, left.Prices.Count));
        Assert.Equal(new Vector2(9, 9), left.Size);
        Assert.Equal(["Title", "Rows", "New"], left.Transform.Children.Select(child => child.Name));
        Assert.Equal(("Shop", "Right"), (right.Title!.Text, right.Name));
    }

    [Fact]
    public void ASceneFileOpensWithItsReferences()
    {
        _content.Write("scenes/Hall.xml", """
            <Scene>
              <Object Name="Root"><Panel Title="#Heading" Data="Data/Raptor" /></Object>
              <Object Name="Side" Active="false"><Object Name="Heading"><Label Text="Hello" /></Object></Object>
              <Object Template="Ui/Shop" />
            </Scene>
            """);
        Scenes.Load("Hall");
        Step();
        Assert.Equal(["Root", "Side", "Shop"], Scenes.Active.Roots.Select(root => root.Name));
        var panel = Objects.Find<Panel>()!;
        Assert.Equal("Hello", panel.Title!.Text);
        Assert.Equal(["before", "after, -1 prices", "created"], panel.Calls);
    }

    [Theory]
    [InlineData("<Lable />", "Ui/Bad.xml(2): <Lable>: there is no component 'Lable'; did you mean Label?")]
    [InlineData("<Label Texd='x' />", "Ui/Bad.xml(2): <Label> Texd: Label has no such field; it has Enabled, Size, Text.")]
    [InlineData("<Label Size='big' />", "Ui/Bad.xml(2): <Label> Size: 'big' is no whole number that fits.")]
    [InlineData("<Panel Size='-1 0' />", "Ui/Bad.xml(2): <Panel> Size: a size cannot be negative.")]
    [InlineData("<Panel Title='#Titel' />", "Ui/Bad.xml(2): <Panel> Title: there is no object '#Titel' in this file.")]
    [InlineData("<Panel Title='#' />", "Ui/Bad.xml(2): <Panel> Title: 'Bad' has no Label.")]
    [InlineData("<Panel Data='Data/Nobody' />", "Ui/Bad.xml(2): <Panel> Data: there is no TunedData 'Data/Nobody' in the content folder.")]
    [InlineData("<Panel><Lines><Item Size='1' /></Lines></Panel>", "Ui/Bad.xml(2): <Item> Size: Line has no such field; it has Text, Label.")]
    [InlineData("<Panel><Wire Event='OnOpen' Target='#' Method='Show' /></Panel>",
        "Ui/Bad.xml(2): <Wire>: Panel has no event 'OnOpen'; it has OnClose, OnToggled.")]
    [InlineData("<Panel><Wire Event='OnClose' Target='#' Method='Hide' /></Panel>", "Ui/Bad.xml(2): <Wire>: 'Bad' has no public method 'Hide'.")]
    [InlineData("<Panel><Wire Event='OnClose' Target='#' Method='Show' Argument='yes' /></Panel>",
        "Ui/Bad.xml(2): <Wire>: Panel.Show: 'yes' is neither true nor false.")]
    [InlineData("<Object Nmae='x' />", "Ui/Bad.xml(2): <Object> Nmae: an object has only Name, Active, Tag, Layer, Template.")]
    [InlineData("<Object Template='Ui/Bad' />", "contains itself")]
    [InlineData("<Label", "Ui/Bad.xml(3): ")]
    public void AFaultIsNamedWellEnoughToMendIt(string line, string message)
    {
        _content.Write("Ui/Bad.xml", $"<Template Name='Bad'>\n{line}\n</Template>");
        var exception = Assert.Throws<ContentException>(() => Resources.Load<SceneObject>("Ui/Bad"));
        Assert.Contains(message, exception.Message);

        // Once the file is corrected, it loads without a restart.
        _content.Write("Ui/Bad.xml", "<Template />");
        Assert.NotNull(Resources.Load<SceneObject>("Ui/Bad"));
    }

    [Fact]
    public void AllFaultsOfAFileComeAtOnce()
    {
        _content.Write("Ui/Bad.xml", "<Template>\n<Label Size='big' Text='fine' />\n<Panel Size='1' />\n<Nothing />\n</Template>");
        Assert.Equal(3, Assert.Throws<ContentException>(() => Resources.Load<SceneObject>("Ui/Bad")).Faults.Count);
    }

    [Fact]
    public void TheFaultsOfAFileAreToldOnceByWhoeverNeedsIt()
    {
        _content.Write("Ui/Bad.xml", "<Template>\n<Lable />\n<Object Name='Inner' />\n</Template>");
        _content.Write("Ui/Outer.xml",
            "<Template><Panel Title='#Part/Inner' /><Object Name='Part' Template='Ui/Bad' /><Object Template='Ui/Bad' /></Template>");
        Assert.StartsWith("Ui/Bad.xml(2): ", Assert.Single(Assert.Throws<ContentException>(() => Resources.Load<SceneObject>("Ui/Outer")).Faults));
    }

    [Fact]
    public void PathsStayInsideTheContentFolder()
    {
        File.WriteAllText(Content.Folder + ".xml", "<Template />");
        Assert.Null(Resources.Load<SceneObject>("../" + Path.GetFileName(Content.Folder)));
        File.Delete(Content.Folder + ".xml");
        Assert.Equal(["Raptor"], Resources.LoadAll<TunedData>("Data").Select(data => data.Name));
        Assert.Empty(Resources.LoadAll<TunedData>(".."));
    }

    [Fact]
    public void UnusedAssetsAreForgotten()
    {
        var kept = Resources.Load<TunedData>("Data/Raptor")!;
        LoadAndDrop();
        Assert.Equal(3, Resources.Loaded.Count);
        Resources.UnloadUnused();
        Assert.Equal(2, Resources.Loaded.Count);
        Assert.Same(kept, Resources.Load<TunedData>("Data/Raptor"));

        void LoadAndDrop()
        {
            _content.Write("Data/Other.xml", "<TunedData />");
            Resources.Load<TunedData>("Data/Other");
        }
    }
}
