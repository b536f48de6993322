using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A listed player's card: name, rating and tier, and a button that adds or invites. Every part is optional.</summary>
public sealed class BrakkaPlayerUILoader : PlayerCardLoader
{
    public bool hideWhenNull = true;
    public Text? playerName;
    public Text? playerRank;
    public Text? playerTier;
    public TierTableUILoader? tierLoader;
    public Button? profileButton;
    public Button? addinviteButton;
    public string addFriendButtonText = "add friend";
    public string inviteButtonText = "INVITE";

    /// <summary>Off where an invitation could only be refused.</summary>
    public bool offersInvite = true;

    protected override void OnCreated()
    {
        if (profileButton is not null)
            Listen(profileButton.OnClick, () => Contract?.OnClickProfile?.Invoke(Contract), Until.Destroyed);
        if (addinviteButton is not null)
            Listen(addinviteButton.OnClick, AddOrInvite, Until.Destroyed);
    }

    protected override void Redraw()
    {
        playerName?.Value = Contract?.profile.GetUsername() ?? "";
        playerRank?.Value = Contract is null ? "-" : $"{Contract.elo}";
        playerTier?.Value = $"Tier {Contract?.tier ?? 1}";
        tierLoader?.LoadToUI(Contract?.tierRow);
        var (canAdd, canInvite) = (Contract is { isFriendable: true }, offersInvite && Contract is { isInvitable: true });
        addinviteButton?.SceneObject.SetActive(canAdd || canInvite);
        addinviteButton?.Label = canAdd ? addFriendButtonText : inviteButtonText;
        addinviteButton?.Interactable = canAdd || Contract is { IsFree: true };
        SceneObject.SetActive(Contract is not null || !hideWhenNull);
    }

    private void AddOrInvite()
    {
        if (Contract is { } player)
            (player.isFriendable ? player.OnClickAddFriend : player.OnClickInvite)?.Invoke(player);
    }
}
