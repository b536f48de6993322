using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The bubble above a hero in which its emotes appear.</summary>
[Storable]
public sealed unsafe class EmoteRenderer
{
    private const float BlendTime = 0.2f;

    /// <summary>Distance from the top of the screen to the lower edge of the kill banner.</summary>
    private const float BannerDepth = 212;

    private const float BubbleHeight = 108;

    private static readonly Vector2 AboveBar = new(0, 130);
    private static readonly Vector2 BesideBar = new(250, -20);

    public Transform? EmoteRoot;
    public Animator? animator;
    public Image? bubbleImage;
    public Text? text;
    public AudioSource? audio;

    private EntityUIBar? entityUI;

    /// <summary>Finds the components that the template doesn't name.</summary>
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

    /// <summary>Puts the bubble above the health bar, or beside it where it would overlap the kill banner.</summary>
    internal void FollowBar(RectTransform bar)
    {
        if (EmoteRoot is not RectTransform root)
            return;
        var (place, screen) = (bar.AnchoredPosition, ((RectTransform)bar.Parent!).Rect.Size);
        var room = screen.Y - BannerDepth - BubbleHeight - place.Y;
        var wanted = room >= AboveBar.Y ? AboveBar : new(place.X < screen.X / 2 ? BesideBar.X : -BesideBar.X, Math.Min(room, BesideBar.Y));
        if (root.AnchoredPosition != wanted)
            root.AnchoredPosition = wanted;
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
            bubbleImage.Sprite = emote.LoadPicture();
            bubbleImage.Enabled = bubbleImage.Sprite != null;
        }
        if (text.IsAlive())
            EmoteText.Write(text, emote);
        audio.OrNothing()?.Stop();
        audio.OrNothing()?.Play();
    }
}
