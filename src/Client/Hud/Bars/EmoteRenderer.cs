using Thornmaw.Engine;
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
            || ShopService.Instance?.Shop.FindItem(message.message) is not { } emote)
            return;
        if (animator.IsAlive() && emote.Tags.Find(tag => animator.HasState(Animator.Hash(tag))) is { } state)
            animator.CrossFade(Animator.Hash(state), BlendTime);
        if (bubbleImage.IsAlive())
        {
            bubbleImage.Sprite = Resources.Load<Sprite>(emote.ItemImageUrl);
            bubbleImage.Enabled = bubbleImage.Sprite != null;
        }
        if (text.IsAlive())
            EmoteText.Write(text, emote);
        audio.OrNothing()?.Stop();
        audio.OrNothing()?.Play();
    }
}
