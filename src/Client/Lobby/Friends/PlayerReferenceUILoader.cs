using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows whether a player is online, in a squad or in a match.</summary>
public sealed class PlayerReferenceUILoader : PlayerCardLoader
{
    public Text? OnlineStatus;
    public Graphic? OnlinePip;
    public Color Online = Color.White;
    public Color Offline = Color.White;
    public Color InGame = Color.White;

    protected override void Redraw()
    {
        var state = Contract?.playerReference.State ?? PlayerOnlineState.Offline;
        var (words, color) = state.HasFlag(PlayerOnlineState.Online) ? ("online", Online) : ("offline", Offline);
        if (state.HasFlag(PlayerOnlineState.InGame))
            (words, color) = ("in game", InGame);
        else if (Contract is { playerReference.InSquad: true })
            words = "in a squad";
        OnlineStatus?.Value = words;
        OnlineStatus?.Color = color;
        OnlinePip?.Color = color;
    }
}
