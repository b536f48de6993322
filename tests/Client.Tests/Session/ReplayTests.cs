using System.Text;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests;

public sealed class ReplayTests : RoomGame
{
    private static readonly byte[]?[][] NoInput = [[null]];

    public ReplayTests() => GoOnline();

    private static string ReplayFolder => Path.Combine(Application.PersistentFolder, "Replays");

    [Fact]
    public void AReplayEndsAsItsMatchDidWithTheValuesOfItsDayAndLeavesTodaysAlone()
    {
        // Both players have the same name, as all new players do.
        var other = AddMember(Account.Nickname, RelayTeam.Blue);
        BuyRanks(ServerConnection.Require().Client, 5);
        Enter(Relay, Account.PublicName, RelayTeam.Red, upgrades: 5);
        Starter.StartGame("7", true, false);
        other.LeaveRoom();
        Until(() => State == GameState.Running);
        Walk(Key.W);
        Walk(Key.A);
        var played = Now();
        LockstepGame.SaveReplay.Invoke();
        Assert.True(LockstepGame.ReplayValid(RoomName) && StoredRoom.Name == "");
        Leave();

        // A catalogue changes a hero of that match, and with it one of the skins that were played.
        var hero = Looks.Wrappers<SkinDataAsset>().Single(skin => skin.Guid == "carnotaurus");
        var skin = Looks.Wrappers<SkinDataAsset>().Single(skin => skin.Guid == "carnotaurus-magma");
        for (var watched = 0; watched < 2; watched++)
        {
            hero.JsonOverwrite("""{"mass": 77}""");
            Get<GameDataManager>().BakeSkins();
            Await(Watch(RoomName));
            // Seen by the player who saved it, not by the other one.
            Assert.Equal((true, Team.Red, Team.Red), (LockstepGame.IsReplay, ViewHelper.localTeam, ViewHelper.FriendlyTeam));
            Hurry(played.Tick / 60f + 1);
            Assert.Equal((true, played), (LockstepGame.IsReplayFinished, Now()));
            LockstepRunner.Current!.Shutdown();
            Frames(1);
            Assert.Equal((77, 77), (hero.Settings.Mass, skin.Settings.Mass));
            Leave();
        }

        Connect();
        Enter(Relay, "Ann", RelayTeam.Red, skin: "carnotaurus-magma");
        Starter.StartGame("7", true, false);
        Until(() => State == GameState.Running);
        var start = PlaceOfSeat(0);
        Walk(Key.W);
        Assert.NotEqual(start, PlaceOfSeat(0));
        Assert.Equal((false, true, Team.Red), (LockstepGame.IsReplay, LockstepGame.RecordReplaysEnabled, ViewHelper.localTeam));

        static (int Tick, ulong Checksum) Now() => (LockstepGame.FrameVerified!.Number, LockstepGame.FrameVerified.CalculateChecksum());
    }

    [Fact]
    public void AMatchWithoutBotsIsReplayedWithoutThem()
    {
        Server.Content.TitleData["IsAIEnabled"] = "false";
        Await(Get<TitleData>().RefreshTitleData());
        var other = AddMember("Bob", RelayTeam.Blue);
        Enter(Relay, "Ann", RelayTeam.Red);
        Starter.StartGame("7", true, false);
        other.LeaveRoom();
        Until(() => State == GameState.Running);
        LockstepGame.SaveReplay.Invoke();
        Leave();

        Await(Watch(RoomName));
        Assert.Equal(2, ViewHelper.blueHeroViews.Concat(ViewHelper.redHeroViews).Count());
    }

    [Fact]
    public void AReplayThatCannotBePlayedGivesAPopupInTheMenu()
    {
        LockstepReplay.SaveReplay("whole", NoInput, BotMatch.Create(seed: 1));
        var whole = File.ReadAllBytes(Path.Combine(ReplayFolder, "whole.rep"));
        var flipped = whole.ToArray();
        flipped[whole.Length / 2] ^= 1;
        var files = new Dictionary<string, byte[]> { ["empty"] = [], ["cut"] = whole[..^100], ["flipped"] = flipped, ["foreign"] = "<html>"u8.ToArray() };
        foreach (var (name, bytes) in files)
            File.WriteAllBytes(Path.Combine(ReplayFolder, name + ".rep"), bytes);

        foreach (var name in files.Keys.Append("missing").Append("../Replays/whole"))
        {
            Assert.False(LockstepGame.ReplayValid(name));
            Assert.Equal(PromiseState.Rejected, Watch(name).State);
            Seconds(0.3f);
            Assert.True(Shows("This replay is missing or damaged") && !Cover.Content!.ActiveSelf && Scenes.Find("Menu") != null);
            Tap(Key.Escape);
            Until(() => Popup == null);
            Assert.NotEmpty(Errors);
            Errors.Clear();
        }
    }

    [Fact]
    public void WhatOtherVersionsHaveLeftIsDeleted()
    {
        foreach (var name in new[] { "old", "new" })
            LockstepReplay.SaveReplay(name, NoInput, BotMatch.Create(seed: 1));
        foreach (var name in new[] { "old.db", "older.vrsn", "older.input" })
            File.WriteAllText(Path.Combine(ReplayFolder, name), "");

        Assert.False(LockstepReplay.ReplayValid("old", "v 99"));
        LockstepGame.ClearOlderReplays(BundleVersionCode.GetBundleVersion());
        Assert.Equal(["new.rep"], Directory.GetFiles(ReplayFolder).Select(Path.GetFileName));
    }

    [Fact]
    public void AReplayOfOtherContentWaitsForItAndTheOldestOfManyGo()
    {
        LockstepReplay.SaveReplay("mine", NoInput, BotMatch.Create(seed: 1));
        var file = Path.Combine(ReplayFolder, "mine.rep");
        var text = Encoding.Latin1.GetString(File.ReadAllBytes(file));
        File.WriteAllBytes(file, Encoding.Latin1.GetBytes(text.Replace(ContentFingerprint.Current, new('0', 32))));
        Assert.Equal((false, true), (LockstepGame.ReplayValid("mine"), File.Exists(file)));
        File.WriteAllBytes(file, Encoding.Latin1.GetBytes(text));
        Assert.True(LockstepGame.ReplayValid("mine"));

        for (var number = 1; number <= 120; number++)
            File.Copy(file, Path.Combine(ReplayFolder, $"{number}.rep"));
        File.SetLastWriteTimeUtc(file, DateTime.UnixEpoch);
        LockstepReplay.ClearOlderReplays(BundleVersionCode.GetBundleVersion());
        Assert.Equal((120, false), (Directory.GetFiles(ReplayFolder).Length, File.Exists(file)));
    }

    private static Promise Watch(string matchId) => Get<GamePlayConfig>().LoadMatch(
        GamePlayConfig.GameplayScene, [Relay.LocalPlayer.ActorNumber], new() { GameMode = GameMode.Replay, isAIEnabled = true }, matchId);
}
