using Thornmaw.Engine;
using Thornmaw.Services;
using ZindleTools.Dispatchers;

namespace Thornmaw.Client;

/// <summary>One slot of the emote wheel.</summary>
public sealed class EndButton : Behaviour
{
    private const string Locked = "Locked";

    public Button button = null!;
    public Image icon = null!;

    /// <summary>The emote's name.</summary>
    public Text displayText = null!;

    /// <summary>What the emote says, in its own colour.</summary>
    public Text iconText = null!;

    public SceneObject emoteChoiceGO = null!;

    /// <summary>Empty while the slot is locked.</summary>
    public string emoteID { get; private set; } = "";

    public EmoteMessageManager? manager { get; private set; }

    public void Fill(EmoteMessageManager wheel, CatalogItem emote)
    {
        (manager, emoteID) = (wheel, emote.ItemId);
        icon.Sprite = emote.LoadPicture() ?? wheel.emoteOpenButton.Sprite;
        displayText.Value = emote.DisplayName;
        EmoteText.Write(iconText, emote);
        emoteChoiceGO.SetActive(true);
    }

    public void Lock(Sprite? picture)
    {
        (emoteID, icon.Sprite) = ("", picture);
        (displayText.Value, iconText.Value, iconText.Color) = (Locked, Locked, new(0.5f, 0.5f, 0.5f));
        emoteChoiceGO.SetActive(false);
    }

    protected override void OnCreated()
    {
        Listen(button.OnClick, Send, Until.Destroyed);
        if (button.GetComponent<OnDropDispatcher>() is { } drops)
            Listen(drops.WhenDroppedOnto, OnDrop, Until.Destroyed);
    }

    private void OnDrop(PointerEventData data)
    {
        // Other things that are dragged over the screen may be dropped here too.
        if (data.PointerDrag == manager?.SceneObject)
            Send();
    }

    private void Send() => manager?.SendEmote(emoteID);
}
