using System.Numerics;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class ControlSoundsTests : OnlineGame
{
    private static bool IsHeard => Objects.Find<ControlSounds>()!.Source!.IsPlaying;

    [Fact]
    public void AFingerIsHeardWhenItPressesAndNotWhenItPushesAList()
    {
        SignIn();
        Lift("Navigation/Store", Vector2.Zero);
        Assert.True(IsHeard);
        Seconds(1);
        Lift("Emotes/ItemCard", new(0, 30));
        Assert.False(IsHeard);
        Seconds(1);
        Lift("Emotes/ItemCard", new(0, 30), framesPushed: 0);
        Assert.False(IsHeard);
    }

    private static void Lift(string path, Vector2 way, int framesPushed = 3)
    {
        var place = Find(path)!.ScreenRect.Center;
        Devices.BeginTouch(1, place);
        Frames(3);
        Devices.MoveTouch(1, place + way);
        Frames(framesPushed);
        Devices.EndTouch(1);
        Frames(2);
    }
}
