using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Runs matchmaking for as long as the pre-match screen shows, tells the player how it goes, and starts the match.</summary>
public sealed partial class PlayerMatchupStateMediator : WindowMediator, IPreMatchScreen
{
    private bool windowActive;
    private bool _gameIsStarting;
    private RozarozirState _shownState;

    [Inject] public PlayerMatchupStateView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public BotSkinChooser BotSkinChooser { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;
    [Inject] public ISquadInviteService SquadInviteService { get; set; } = null!;
    [Inject] public MatchMakingService MatchService { get; set; } = null!;
    [Inject] public LockstepGameService LockstepGameService { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreenService { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;

    /// <summary>Resolves when the owned skins are listed; matchmaking begins only then.</summary>
    public Promise PromiseOwnedCharacters { get; private set; } = new("Owned skins");

    private RelayClient Relay => MatchServices.Relay!;

    public void SetStatusText(string text) => View.SetStatusText(text);

    public void SetInviteLabel(int index, string text)
    {
        if (text != "")
            View.GroupPlayerVisualizerSlots[index + 1].SkinName.Value = text;
    }

    public void SetPlayerInGame(bool isInGame)
    {
        if (isInGame)
        {
            PlayerAccountData.PlayerState |= PlayerOnlineState.InGame;
            SquadInviteService.StopListening();
            return;
        }
        if (PlayerAccountData.PlayerState.HasFlag(PlayerOnlineState.InGame))
            PlayerAccountData.PlayerState &= ~PlayerOnlineState.InGame;
        SquadInviteService.StartListening();
    }

    /// <exception cref="InvalidOperationException">The player has told the room already.</exception>
    public void ReadyForGame()
    {
        LoadingScreenService.SetTipText("Starting Game...");
        if (Relay.LocalPlayer.CustomProperties.ContainsKey(PlayerKeys.IsReady))
            throw new InvalidOperationException("Attempted to add IsReady custom property to player who already has one!");
        var killstreak = PlayerAccountData.LoadoutConfig.First(LoadoutConfig.Killstreak)?.ItemId;
        Relay.SetPlayerProperties(new() { [PlayerKeys.Killstreak] = killstreak, [PlayerKeys.IsReady] = true });
    }

    public void StartGame()
    {
        LoadingScreenService.SetTipText("Loading Maps...");
        if (!Relay.InRoom || _gameIsStarting)
        {
            Log.Error("Not in room! can't start game");
            return;
        }
        var matchId = MatchService.IsSpectating ? MatchService.SpectatorMatchId : MatchService.GameId;
        LockstepGameService.StartGame(matchId, isAIEnabled: true, isReconnect: false);
        _gameIsStarting = true;
        View.Content!.SetActive(false);
    }

    protected override void OnRegister()
    {
        Listen(View.ReadyButton.OnClick, ManuallySetReady, Until.Destroyed);
        Listen(View.InfoPanelReadyButton.OnClick, InfoPanelReadyAction, Until.Destroyed);
        Listen(View.UnreadyButton.OnClick, Unready, Until.Destroyed);
        Listen(View.LeaveButton.OnClick, View.LeaveGroup, Until.Destroyed);
        Listen(View.Skins.OnCardClicked, Select, Until.Destroyed);
        Listen(MatchService.PublishToPlayer, OnPublished, Until.Destroyed);
        Listen(MatchService.RoomTick, (_, seconds) => View.SetTimer(seconds), Until.Destroyed);
        Listen(MatchService.OnMatckmakingCanceled, () => WindowManager.WindowHide(MenuWindows.Matchmaking), Until.Destroyed);
        RealtimeDatabaseService.OnRealtimeDatabaseReady.CatchAndDone(() => SetPlayerInGame(windowActive));
        (View.OnShow, View.OnHide) = (Show, Hide);
        View.SetReady();
    }

    protected override void OnRemove() => Hide();

    protected override void OnFrame()
    {
        if (!windowActive)
            return;
        MatchService.Update();
        if (_shownState != MatchService.State)
            ShowChoice();
    }

    private void Show()
    {
        if (windowActive)
        {
            Log.Error("Battle Screen is already showing!");
            return;
        }
        (windowActive, _gameIsStarting, SelectedCharacter, ApprovedCharacter) = (true, false, null, null);
        View.Reset(LockstepGame.IsSpectator);
        SetPlayerInGame(true);
        if (!string.IsNullOrEmpty(PlayerAccountData.PublicName))
            Relay.SetNickname(PlayerAccountData.PublicName);
        MatchService.Screen = this;
        MatchService.RoomOptions = RelayUtils.GetCasualRoomOptions(new PropertyTable
        {
            [RoomKeys.MapLevel] = TitleData.MapLevel.ToString(CultureInfo.InvariantCulture),
            [RoomKeys.Rating] = PlayerAccountData.ELO,
            [RoomKeys.Tier] = PlayerAccountData.Tier,
        });
        MatchService.OnEnable();

        PromiseOwnedCharacters = new("Owned skins");
        PromiseOwnedCharacters.Done(FindGroup, ReportMissingSkins);
        Promise.All(GameDataManager.PromiseLoaded, RealtimeDatabaseService.OnRealtimeDatabaseReady).CatchAndDone(UpdateOwnedLists);
    }

    private void Hide()
    {
        if (!windowActive)
            return;
        windowActive = false;
        if (!_gameIsStarting)
        {
            LockstepGame.IsSpectator = false;
            SetPlayerInGame(false);
            RealtimeDatabaseService.ReceivedMatchId(null);
            LoadingScreenService.Hide();
        }
        MatchService.OnDisable();
        MatchService.Screen = null;
        if (PromiseOwnedCharacters.IsPending)
            PromiseOwnedCharacters.Reject(new InvalidOperationException("Battle Screen was closed"));
    }

    private void FindGroup()
    {
        if (!MatchService.IsSpectating)
            MatchService.FindGroup(PlayerAccountData.Tier, PlayerAccountData.ELO, PlayerAccountData.GamesPlayed);
    }

    private void ReportMissingSkins(Exception error)
    {
        Log.Error($"Failed to load Owned Characters: {error.Message}");
        TelemetryService.WritePlayerEvent(
            "PromiseOwnedCharacters205", new Dictionary<string, object?> { ["Error"] = error.Message, ["ErrorStack"] = error.StackTrace });
    }

    private void OnPublished(NotifyType type, PublishEvent payload)
    {
        if (type == NotifyType.CurrentState && payload is StatePublishEvent step)
            ShowStatus(step.State);
        else if (payload is RoomStatePublishEvent group)
            ShowGroup(group);
    }

    private void ShowStatus(UiMatchStates state)
    {
        var (text, progress) = state switch
        {
            UiMatchStates.LookingForGroup => ("Waiting for Players to join...", 1),
            UiMatchStates.ConnectingToSquad => ("Connecting to squad...", 1),
            UiMatchStates.PopulatingGroupBots or UiMatchStates.PopulatingMatchBots => ("Adding Players to Room...", 2),
            UiMatchStates.LookingForMatchPlayers => ("Searching for Match...", 2),
            UiMatchStates.WaitingForMatchPlayers => ("Waiting for enemies...", 2),
            UiMatchStates.JoiningMatchRoom => ("Joining Game Room...", 3),
            UiMatchStates.ReadyForGame => ("Waiting for game to start...", 3),
            UiMatchStates.StartGame => ("Starting Game...", 3),
            _ => (View.StatusText.Value, 0),
        };
        View.SetStatusText(text);
        View.SetProgressBar(progress);
        if (state == UiMatchStates.JoiningMatchRoom)
            View.SetTimer(-1);
    }

    private void ShowGroup(RoomStatePublishEvent group)
    {
        var seat = 1;
        foreach (var member in group.Players.Values)
            View.UpdateCharacterUI(seat++, member.DisplayName ?? "", BotSkinChooser.GetSkinForHero(member.Skin), member.IsComplete());
        foreach (var bot in group.Bots)
            View.UpdateCharacterUI(seat++, bot.Username, BotSkinChooser.GetSkinForHero(bot.Skin), isReady: true);
        while (seat < View.GroupPlayerVisualizerSlots.Count)
            View.UpdateCharacterUI(seat++, null, null, isReady: false);
        ShowChoice();
    }
}
