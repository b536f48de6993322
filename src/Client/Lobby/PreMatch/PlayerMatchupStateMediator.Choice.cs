using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// Choosing a skin: the selected one is only looked at, the approved one goes into the match.
public sealed partial class PlayerMatchupStateMediator
{
    public OwnedCharacter? SelectedCharacter { get; private set; }

    public OwnedCharacter? ApprovedCharacter { get; private set; }

    public string? ApprovedSkinId => ApprovedCharacter?.ItemId;

    public List<OwnedCharacter> GetAvailableNotTakenCharacters() => [.. View.Skins.Characters.Where(character => !IsTaken(character))];

    public void ManuallySetReady()
    {
        if (SelectedCharacter is not { } selected)
            Log.Warning("No character selected!");
        else if (IsTaken(selected))
            Log.Warning($"Skin is taken: {selected.ItemId}");
        else
        {
            Approve(selected);
            TelemetryService.WritePlayerEvent("ButtonEvent", new Dictionary<string, object?> { ["Button"] = "PlayerReadyUp" });
        }
    }

    public void InfoPanelReadyAction()
    {
        ManuallySetReady();
        View.SlideOut();
    }

    /// <summary>When every owned skin is taken, one is worn twice: a player without a skin would stop the match for everybody.</summary>
    public void ForceCharacterSelection()
    {
        if (ApprovedCharacter is not null)
            return;
        var free = GetAvailableNotTakenCharacters();
        if (free.Count == 0)
            Log.Error("NO AVAILABLE NON-TAKEN CHARACTERS!?!??!");
        var choice = free.Count == 0 || free.Contains(SelectedCharacter!) ? SelectedCharacter : free[Dice.Range(0, free.Count)];
        if (choice is not null)
            Approve(choice);
    }

    public void ChooseAnotherSkin()
    {
        var free = GetAvailableNotTakenCharacters().FindAll(character => character != ApprovedCharacter);
        if (free.Count > 0)
            Approve(free[Dice.Range(0, free.Count)]);
    }

    private void UpdateOwnedLists()
    {
        if (!windowActive || !PromiseOwnedCharacters.IsPending)
            return;
        View.Skins.Show(GameDataManager.Skins.Where(skin => PlayerAccountData.Inventory.Has(skin.CatalogItem.ItemId)));
        var owned = View.Skins.Characters;
        var loadoutSkin = PlayerAccountData.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId;
        if ((owned.FirstOrDefault(character => character.ItemId == loadoutSkin) ?? owned.FirstOrDefault()) is { } first)
        {
            Log.Information("Set Player Default Skin");
            Select(first);
        }
        PromiseOwnedCharacters.Resolve();
    }

    private bool IsTaken(OwnedCharacter character) =>
        character != ApprovedCharacter && MatchService.IsSkinTaken(character.ItemId) && !MatchService.IsMySkin(character.ItemId);

    private void Select(OwnedCharacter character)
    {
        SelectedCharacter = character;
        View.Skins.TurnTo(character);
        foreach (var loader in View.SelectedSkinUILoaders)
            loader.LoadToUI(character.SkinDataAsset);
        ShowChoice();
    }

    private void Approve(OwnedCharacter character)
    {
        ApprovedCharacter = character;
        Relay.SetPlayerProperties(new() { [PlayerKeys.Skin] = character.ItemId, [PlayerKeys.SkinReady] = true });
        MatchService.PublishChoice();
        Select(character);
        View.GroupPlayerVisualizerSlots[0].Figure.Play("Flourish");
    }

    private void Unready()
    {
        ApprovedCharacter = null;
        MatchService.Unready();
        ShowChoice();
    }

    private void ShowChoice()
    {
        _shownState = MatchService.State;
        // From this state on, the other players expect this one with the approved skin.
        var isSettled = _shownState >= RozarozirState.ConnectToRelay;
        View.Choice.Interactable = !isSettled;
        View.LeaveButton.SceneObject.SetActive(!isSettled);
        if (isSettled)
        {
            SelectedCharacter = ApprovedCharacter ?? SelectedCharacter;
            View.SlideOut();
        }
        if (SelectedCharacter is not { } selected)
            return;

        var focused = EventSystem.Current?.SelectedObject?.GetComponent<Button>();
        var isReady = selected == ApprovedCharacter;
        foreach (var character in View.Skins.Characters)
            character.Card.Mark(character == selected, IsTaken(character));
        View.UpdateCharacterUI(0, PlayerAccountData.PublicName, selected.SkinDataAsset, isReady);
        View.SetReadyButtonState(IsTaken(selected));
        View.ReadyButton.SceneObject.SetActive(!isReady);
        View.UnreadyButton.SceneObject.SetActive(isReady && MatchService.InSkinSelectPhase());
        // Otherwise the focus would move from the hidden button to Leave, and a second press would end the search.
        if (focused is { IsActiveAndEnabled: false } && (focused == View.ReadyButton || focused == View.UnreadyButton))
            Array.Find([View.ReadyButton, View.UnreadyButton, selected.Card.Button], static button => button.IsActiveAndEnabled)?.Select();
    }
}
