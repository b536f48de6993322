using System.Runtime.CompilerServices;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using ZindleTools.UI;

namespace Thornmaw.Client.Tests.Matchmaking;

/// <summary>Another player in the same process, with a line and matchmaking of their own. Stands in for all screens.</summary>
internal sealed class ScriptedPlayer : Behaviour, IPreMatchScreen, ILoadingScreen
{
    private const byte LoadedEvent = 2;

    private string _skin = "";
    private bool _isSearching;

    public ServiceClient Client { get; private set; } = null!;
    public MatchMakingService Service { get; private set; } = null!;
    public string? ApprovedSkinId { get; private set; }

    /// <summary>The game hangs: its line stays open, but matchmaking gets no frames.</summary>
    public bool IsFrozen { get; set; }

    public bool HasTimedOut { get; private set; }

    /// <summary>Humans and bots, as this player saw the room when the match began.</summary>
    public List<(string Name, RelayTeam Team, string Skin, bool IsBot)>? Roster { get; private set; }

    public RelayClient Relay => Client.Relay;

    public string Id => Client.Accounts.BackendId;

    /// <summary>The game has to be signed in: its title data and catalogues serve this player too.</summary>
    public static ScriptedPlayer Join(TestServer server, string name, string skin)
    {
        var holder = new SceneObject(name);
        holder.KeepAcrossScenes();
        var player = holder.AddComponent<ScriptedPlayer>();
        (player.Client, player._skin) = (server.AddPlayer(name), skin);
        player.Wire();
        return player;
    }

    public void PressBattle(int gamesPlayed = 10, bool choosesAtOnce = true)
    {
        Enable();
        ApprovedSkinId = choosesAtOnce ? _skin : null;
        Service.FindGroup(1, 1000, gamesPlayed);
    }

    public void Watch(string matchId)
    {
        Service.MatchForSpectator(matchId);
        LockstepGame.IsSpectator = true;
        Enable();
        LockstepGame.IsSpectator = false;
    }

    /// <summary>The process is gone, without a word to anybody.</summary>
    public void Crash()
    {
        Service.Destroy();
        Client.Disconnect();
        SceneObject.Destroy();
    }

    public void ForceCharacterSelection() => ApprovedSkinId = _skin;

    public void ReadyForGame() => Relay.SetPlayerProperties(new() { [PlayerKeys.IsReady] = true });

    public void StartGame()
    {
        var room = Relay.CurrentRoom!;
        Roster =
        [
            .. room.Competitors().Select(static human => (human.Nickname, human.Team, human.GetProperty<string>(PlayerKeys.Skin)!, false)),
            .. MockRelayPlayer.ReadList(room.GetProperty<string>(RoomKeys.BotPlayers)).Select(static bot => (bot.Username, bot.Team, bot.Skin, true)),
        ];
        Service.ResetBattleTimer.StopTimer();
    }

    public void FinishLoading() => Relay.RaiseEvent(LoadedEvent, null, toAll: true, cached: true);

    void IPreMatchScreen.ChooseAnotherSkin() { }

    void IPreMatchScreen.SetStatusText(string text) { }

    void IPreMatchScreen.SetInviteLabel(int index, string text) { }

    void ILoadingScreen.Show(RuntimeConfig? config) { }

    void ILoadingScreen.Hide() { }

    void ILoadingScreen.SetPlayers(RuntimeConfig config) { }

    void ILoadingScreen.SetPlayerReady(int player) { }

    void ILoadingScreen.SetTipText(string message) { }

    void ILoadingScreen.SetOverallProgress(float progress) { }

    void ILoadingScreen.SetOverallProgressBarMax(float max) { }

    protected override void OnFrame()
    {
        if (_isSearching && !IsFrozen)
            Service.Update();
    }

    // The account's own way to get this is a static event, which the real game's account would hear too.
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_accountInfo")]
    private static extern ref AccountInfo? InfoOf(PlayerAccountData account);

    private void Enable()
    {
        if (_isSearching)
            Service.OnDisable();
        (_isSearching, Roster) = (true, null);
        Service.OnEnable();
    }

    private void Wire()
    {
        var game = Bloomet.Instance.GetService<MatchMakingService>();
        var account = new PlayerAccountData { DisplayName = Name };
        InfoOf(account) = new() { BackendId = Id };
        var manager = SceneObject.AddComponent<MenuRelayManager>();
        manager.Follow(Relay);
        var timer = SceneObject.AddComponent<TimerToTextRenderer>();
        timer.runTimerOnStart = false;
        timer.AddOnTimeCompleteListener(() => HasTimedOut = true);
        var database = new RealtimeDatabaseService(Client.Database.Root) { PlayerAccountData = account, TitleData = game.TitleData };
        database.SetupEventListeners();
        Service = new()
        {
            Screen = this,
            LoadingScreen = this,
            PlayerAccountData = account,
            ServerConnection = game.ServerConnection,
            MenuRelayManager = manager,
            ResetBattleTimer = timer,
            RealtimeDatabaseService = database,
            RelayUtils = new() { PlayerAccountData = account, MenuRelayManager = manager },
            TitleData = game.TitleData,
            MessageManager = game.MessageManager,
            TelemetryService = game.TelemetryService,
            SquadService = game.SquadService,
            SquadLeaderService = game.SquadLeaderService,
            RoomOptions = RelayUtils.GetCasualRoomOptions(new PropertyTable { [RoomKeys.Rating] = 1000, [RoomKeys.Tier] = 1 }),
        };
        Service.BotSkinChooser = new() { GameDataManager = game.BotSkinChooser.GameDataManager, MatchMakingService = Service };
        Relay.SetNickname(Name);
        Relay.Connect();
    }
}
