using System.Text.Json;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The bubble above a hero in which its emotes appear.</summary>
[Storable]
public sealed unsafe class EmoteRenderer
{
    private const float BlendTime = 0.2f;

    public Transform? EmoteRoot;
    public Animator? animator;
    public Image? bubbleImage;
    public Text? text;
    public AudioSource? audio;

    private EntityUIBar? entityUI;

    /// <summary>Finds what the template doesn't name.</summary>
    internal void Prepare(EntityUIBar bar)
    {
        entityUI = bar;
        if (EmoteRoot?.SceneObject is not { } root)
            return;
        animator ??= root.GetComponent<Animator>();
        audio ??= root.GetComponent<AudioSource>();
        bubbleImage ??= root.GetComponentInChildren<Image>(includeInactive: true);
        text ??= root.GetComponentInChildren<Text>(includeInactive: true);
    }

    internal void Say(NotificationMessage message)
    {
        if (entityUI?.entityView is not { } view || !view.IsAlive() || LockstepGame.Frame is not { } frame)
            return;
        var hero = frame.GetCharacter(view.EntityRef);
        if (hero == null || hero->CharacterStatus.RuntimeIndex != message.player || hero->CharacterData.Type() != CharacterType.Hero
            || MatchServices.FindGoods?.Invoke(message.message) is not { } emote)
            return;
        if (animator.IsAlive() && emote.Tags.Find(tag => animator.HasState(Animator.Hash(tag))) is { } state)
            animator.CrossFade(Animator.Hash(state), BlendTime);
        if (bubbleImage.IsAlive())
        {
            bubbleImage.Sprite = Resources.Load<Sprite>(emote.ItemImageUrl);
            bubbleImage.Enabled = bubbleImage.Sprite != null;
        }
        if (text.IsAlive())
            Write(text, emote);
        audio.OrNothing()?.Stop();
        audio.OrNothing()?.Play();
    }

    /// <summary>The catalogue may choose words, colour and size of the letters, and nothing else.</summary>
    private static void Write(Text label, CatalogItem emote)
    {
        label.Value = emote.DisplayName;
        if (emote.CustomData is not { Length: > 0 } json)
            return;
        try
        {
            using var look = JsonDocument.Parse(json);
            foreach (var field in look.RootElement.EnumerateObject())
                Apply(label, field.Name, field.Value);
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            Log.Warning($"The emote '{emote.ItemId}' has no readable look: {exception.Message}");
        }
    }

    private static void Apply(Text label, string name, JsonElement value)
    {
        switch (name)
        {
            case "text" when value.ValueKind == JsonValueKind.String:
                label.Value = value.GetString()!;
                break;
            case "color" when value.ValueKind == JsonValueKind.String && Color.TryParse(value.GetString()!, out var colour):
                label.Color = colour;
                break;
            case "fontSize" when value.TryGetSingle(out var size):
                label.Size = Math.Clamp(size, 12, 64);
                break;
        }
    }
}
