using System.Text.RegularExpressions;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

/// <summary>Files as people write them: copied from a guide, or with a letter wrong.</summary>
public sealed partial class ContentFileTests : CopiedContent
{
    [Fact]
    public void EveryExampleOfATemplateCanBeRead()
    {
        var guides = Directory.GetFiles(Content.Folder, "*.md", SearchOption.AllDirectories);
        var examples = guides.SelectMany(static guide => Templates().Matches(File.ReadAllText(guide))).ToArray();
        Assert.NotEmpty(examples);
        foreach (var (index, example) in examples.Index())
        {
            File.WriteAllText(Content.PathOf($"menus/Example{index}.xml"), example.Groups[1].Value);
            Assert.NotNull(Resources.Load<SceneObject>($"menus/Example{index}"));
        }
    }

    [Fact]
    public void AMisspeltNameIsFoundWhenTheFileIsRead()
    {
        foreach (var (component, fault) in ((string, string)[])[
            ("""<Text Font="Titel" />""", "Titel"),
            ("""<AudioSource Group="Musik" />""", "there is no group 'Musik'; there are GamePlay"),
            ("""<MobaAbilityButton buttonInputName="Abilty1" />""", "controls.txt has no control 'Abilty1'; there are Horizontal"),
            ("""<ClipPlayer Clips="animation/motions" DefaultClip="Breath" />""", "there is no clip 'Breath'; motions has")])
        {
            File.WriteAllText(Content.PathOf("menus/Misspelt.xml"), $"<Template Name='Misspelt'>{component}</Template>");
            Assert.Contains(fault, Assert.Throws<ContentException>(() => Resources.Load<SceneObject>("menus/Misspelt")).Message);
        }
    }

    [Fact]
    public void AFileThatAMatchCannotDoWithoutIsNamedBackInTheMenu()
    {
        foreach (var name in (string[])["hud/WorldBar.xml", "bodies/hornback.body", "bodies/tree.body", "sounds/bite.sound", "animation/hud.animator"])
        {
            Restart();
            var (path, hidden) = (Content.PathOf(name), Content.PathOf("hidden"));
            File.Move(path, hidden);
            Click("Next/Battle");
            WaitFor(static () => Popup is not null, 90);
            Assert.True(Shows(Path.ChangeExtension(name, null)), $"{name}: {Popup!.MessageBody!.Value}");
            File.Move(hidden, path);
        }
        Errors.Clear();
    }

    [GeneratedRegex(@"```xml\s+(<Template.*?)```", RegexOptions.Singleline)]
    private static partial Regex Templates();
}
