using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The loadout. Screens edit it in place, and store it when they close.
public sealed partial class PlayerAccountData
{
    /// <summary>What fills the loadout's empty slots. The server must give every new player these items.</summary>
    public List<LoadoutConfigItem> DefaultLoadoutItems = [];

    /// <summary>What the server is known to hold; null before the account has arrived.</summary>
    private string? _storedLoadout;

    public LoadoutConfig LoadoutConfig => _userData.LoadoutConfig;

    private bool IsLoadoutEdited => _storedLoadout is { } stored && Json.Write(LoadoutConfig) != stored;

    /// <summary>Stores the loadout as screens have edited it. The promise does not wait for the write, whose failure is logged.</summary>
    public Promise SaveLoadout()
    {
        // The loadout of an account that has been unloaded is empty, and must not replace the stored one.
        if (PromiseLoaded.IsPending || BackendId is null)
        {
            var tooEarly = new InvalidOperationException("Cannot save Loadout before player has logged in");
            Log.Exception(tooEarly);
            return Promise.Rejected(tooEarly);
        }
        ValidateLoadout();
        var saved = Json.Write(LoadoutConfig);
        Write(nameof(PlayerUserData.LoadoutConfig), saved).CatchAndDone(() => _storedLoadout = saved);
        return PromiseLoaded;
    }

    /// <summary>Stores the edits of a screen that is still open when the game ends.</summary>
    public void SaveEditedLoadout()
    {
        if (IsLoadoutEdited)
            SaveLoadout();
    }

    /// <summary>Takes the loadout that has just been read, unless the player has changed the present one since it was stored.</summary>
    private void OnLoadoutRead(LoadoutConfig? edited)
    {
        if (edited is not null)
            _userData.LoadoutConfig = edited;
        if (LoadoutConfig.ConfigItems.Find(static item => item?.ItemId == LoadoutConfig.RetiredItemId) is { } retired)
            LoadoutConfig.ConfigItems.Remove(retired);
        if (edited is null)
            _storedLoadout = Json.Write(LoadoutConfig);
    }

    private void ValidateLoadout()
    {
        var isEdited = IsLoadoutEdited;
        LoadoutConfig.Validate(Inventory, DefaultLoadoutItems);
        if (!isEdited && _storedLoadout is not null)
            _storedLoadout = Json.Write(LoadoutConfig);
    }
}
