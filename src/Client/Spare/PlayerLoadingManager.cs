using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>An older loading handshake, in which the master counts who has loaded. The game uses <see cref="GamePlayConfig"/>.</summary>
public sealed class PlayerLoadingManager : Behaviour
{
    private const byte ReadyEvent = 0;
    private const byte StartEvent = 1;
    private const float SecondsBeforeLoading = 3;
    private const float SecondsBeforeUnloading = 6;

    private RelayClient? _relay;
    private bool isInitial = true;
    private int readyPlayers;

    protected override void OnEnabled()
    {
        Log.Information("PlayerLoadingManager is enabled");
        Scenes.Persistent.Roots.FirstOrDefault(static root => root.Name == "CoreBloomet")?.Destroy();
        _relay = MatchServices.Relay;
        _relay?.EventReceived += OnEvent;
        Scenes.Loaded += OnSceneLoaded;
        var isTutorial = _relay?.CurrentRoom?.CustomProperties.ContainsKey(RoomKeys.Tutorial) ?? false;
        Delay(SecondsBeforeLoading, () => Scenes.Load(isTutorial ? "Tutorial" : GamePlayConfig.GameplayScene, SceneLoadMode.Additive));
    }

    protected override void OnDisabled()
    {
        _relay?.EventReceived -= OnEvent;
        Scenes.Loaded -= OnSceneLoaded;
    }

    private void OnSceneLoaded(Scene scene, SceneLoadMode mode)
    {
        // The first scene to load is this object's own.
        if (isInitial)
        {
            isInitial = false;
            return;
        }
        Scenes.Activate(scene);
        if (_relay is { IsMasterClient: true })
            CountReadyPlayer(_relay);
        else
            _relay?.RaiseEvent(ReadyEvent, 1);
    }

    private void OnEvent(byte code, object? content, int sender)
    {
        if (code == ReadyEvent && _relay!.IsMasterClient)
            CountReadyPlayer(_relay);
        else if (code == StartEvent)
            StartGame();
    }

    private void CountReadyPlayer(RelayClient relay)
    {
        Log.Information($"PlayerLoadingManager ReadyPlayer {++readyPlayers} {relay.CurrentRoom!.PlayerCount}");
        if (readyPlayers != relay.CurrentRoom.PlayerCount)
            return;
        relay.RaiseEvent(StartEvent, null);
        StartGame();
    }

    private void StartGame()
    {
        _relay!.EventReceived -= OnEvent;
        Log.Information("PlayerLoadingManager StartGame ");
        Delay(SecondsBeforeUnloading, () => Scenes.Unload(SceneObject.Scene));
    }
}
