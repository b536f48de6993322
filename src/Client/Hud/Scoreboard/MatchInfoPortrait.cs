using Thornmaw.Engine;
using Thornmaw.Simulation;
using Button = Thornmaw.Engine.Button;

namespace Thornmaw.Client;

/// <summary>A hero's picture at the top of the screen, with its health or the time until it comes back.</summary>
public sealed class MatchInfoPortrait : Behaviour
{
    private const float LowHealth = 0.25f;
    private const string HighlightClip = "HighlightPlayerPortrait";

    private static readonly Color Healthy = new(0, 1, 0);
    private static readonly Color Wounded = new(1, 0, 0);

    public ProgressBar healthSlider = null!;

    /// <summary>The bar's colour while the hero is out of sight.</summary>
    public Color InactiveColor = new(0.5f, 0.53f, 0.62f);

    public Image portraitImage = null!;
    public ClipPlayer highlightImage = null!;
    public NumberDisplay countdownDisplay = null!;
    public Button SpectatorButton = null!;

    /// <summary>Marks the local player's hero.</summary>
    public SceneObject? ownMark;

    private HeroView? view;
    private Team _team;
    private bool timerActive;
    private bool redBar;

    public bool IsVisible { get; private set; }

    /// <summary>The camera stays with this hero.</summary>
    public bool IsFollowed => view.IsAlive() && CameraController.instance?.FollowTarget == view.Transform;

    /// <summary>The place in its team's row, from 0.</summary>
    public int portraitNum { get; private set; }

    public void Reset()
    {
        SceneObject.SetActive(false);
        countdownDisplay.SceneObject.SetActive(false);
        healthSlider.Value = 1;
    }

    public unsafe void SetUp(HeroView hero, int number)
    {
        SceneObject.SetActive(true);
        (view, portraitNum, _team) = (hero, number, LockstepGame.Frame!.GetCharacter(hero.EntityRef)->CharacterStatus.Team);
        portraitImage.Sprite = hero.SkinDataAsset?.MapSprite_128;
        ownMark?.SetActive(hero.isLocalPlayer);
        hero.infoPortrait = this;
        // After a rejoin, enemies may be in sight already.
        SetVisible(hero.IsVisible);
        EnableHealthBar();
        UpdateHealth(1, 1);
    }

    public void SetVisible(bool visible)
    {
        IsVisible = visible;
        if (visible)
            UpdateHealth(healthSlider.Value, 1);
        else
            healthSlider.FillImage!.Color = InactiveColor;
    }

    public void EnableHealthBar() => healthSlider.SceneObject.SetActive(true);

    /// <summary>While the hero is out of sight, the bar keeps the health that was last seen.</summary>
    public void UpdateHealth(float health, float maxHealth)
    {
        if (!IsVisible)
            return;
        var share = health / maxHealth;
        if (share != healthSlider.Value)
            healthSlider.Value = share;
        if (share != LowHealth)
            redBar = share < LowHealth;
        healthSlider.FillImage!.Color = redBar ? Wounded : Healthy;
    }

    /// <summary>Counts down to the hero's return, also for enemies out of sight.</summary>
    public void SetTimer(int seconds)
    {
        if (timerActive != seconds > 0)
        {
            timerActive = seconds > 0;
            healthSlider.Value = timerActive ? 0 : 1;
            portraitImage.Grayness = timerActive ? 1 : 0;
            portraitImage.Color = timerActive ? InactiveColor : Color.White;
            countdownDisplay.SceneObject.SetActive(timerActive);
        }
        countdownDisplay.DisplayNumber(Math.Max(seconds, 0));
    }

    public void Highlight() => highlightImage.Play(HighlightClip);

    /// <summary>Lets a watcher see the match as this hero does.</summary>
    public void SpectateHero()
    {
        if (!view.IsAlive() || CharacterView.GetLockstepGameState() == GameState.Ended)
            return;
        // The team first: a watcher who has switched the fog off goes on seeing everybody.
        ViewHelper.ChangeLocalTeam(_team);
        BrakkaUIMediator.ForceTopDownOff.Invoke();
        CameraController.SetCameraTarget.Invoke(view.Transform);
    }
}
