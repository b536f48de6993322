using Corvane.AssetBundles;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

/// <summary>A folder that was unpacked only in part must not be reported as a fault of the network.</summary>
public sealed class StartWatchTests : CopiedContent
{
    public override void Dispose()
    {
        Errors.Clear();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void AMissingFileEndsTheStartAndIsNamed()
    {
        foreach (var name in (string[])[
            "controls.txt", "scenes/splash.xml", "boot/Splash.xml", "scenes/Menu.xml", "boot/Core.xml", "boot/GameData.xml", "boot/LoadingScreen.xml",
            "Windows/ProfileScreen.xml", "popups/Error.xml", "menus/shared/Row.xml", "looks/field-guide.xml", "icons/mortar.svg",
            "art/rarity/uncommon.svg", "music/menu.song", "sounds/explosion.sound"])
        {
            var (path, hidden) = (Content.PathOf(name), Content.PathOf("hidden"));
            File.Move(path, hidden);
            Assert.Contains(Path.ChangeExtension(name, null), Start());
            File.Move(hidden, path);
        }
        Assert.Null(Start());
    }

    /// <summary>Why the start has failed; null when it has led home.</summary>
    private string? Start()
    {
        Quit();
        WebRequest.Handler = new BuiltInAssetHost();
        StartWatch.Begin();
        Scenes.Load("splash");
        Until(static () =>
        {
            // The first screen asks the built-in host for news, in real time.
            Thread.Sleep(1);
            return Application.IsQuitting || !StartWatch.IsUnderWay;
        }, 60);
        return Application.Failure;
    }
}
