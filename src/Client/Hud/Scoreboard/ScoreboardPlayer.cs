using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>One hero's row of the scoreboard.</summary>
public sealed unsafe class ScoreboardPlayer : Behaviour
{
    public CanvasGroup Canvas = null!;
    public Image Avatar = null!;
    public RectTransform? MVPIconParent;
    public Text PlayerName = null!;
    public InterpelatedTextCounter Kills = null!;
    public InterpelatedTextCounter Assists = null!;
    public InterpelatedTextCounter Deaths = null!;
    public InterpelatedTextCounter Objectives = null!;
    public InterpelatedTextCounter Damage = null!;
    public InterpelatedTextCounter DamageTaken = null!;
    public InterpelatedTextCounter Level = null!;

    /// <summary>Highlights the row of the local player's hero.</summary>
    public SceneObject? ownMark;

    public Color ownNameColor = Color.White;

    private bool _isBot;

    public bool Visible { get; private set; } = true;
    public HeroView? view { get; private set; }

    /// <summary>The row's hero in the newest frame; null for a row that nobody has taken.</summary>
    public Character* Hero => view.IsAlive() && LockstepGame.Frame is { } frame ? frame.GetCharacter(view.EntityRef) : null;

    public void SetUp(HeroView hero)
    {
        view = hero;
        ShowName(Hero);
        PlayerName.Color = hero.isLocalPlayer ? ownNameColor : Color.White;
        ownMark?.SetActive(hero.isLocalPlayer);
        Avatar.Sprite = hero.SkinDataAsset?.MapSprite_128;
        UpdateData();
        On();
    }

    /// <summary>Shows a seat of a past match.</summary>
    public void SetUp(Stats seat, bool isOwn)
    {
        (PlayerName.Value, PlayerName.Color) = (seat.DisplayName, isOwn ? ownNameColor : Color.White);
        ownMark?.SetActive(isOwn);
        Avatar.Sprite = SkinUtils.Instance.GetSkinDataAssetBySkinId(seat.Skin)?.MapSprite_128;
        Avatar.Enabled = Avatar.Sprite is not null;
        Kills.SetCurrentValue(seat.Kills);
        Deaths.SetCurrentValue(seat.Deaths);
        Assists.SetCurrentValue(seat.Assists);
        Objectives.SetCurrentValue(seat.Objectives);
        Damage.SetCurrentValue(seat.Damage);
        DamageTaken.SetCurrentValue(seat.DamageTaken);
        Level.SetCurrentValue(seat.Level);
        On();
    }

    public void UpdateData()
    {
        var hero = Hero;
        if (hero == null)
            return;
        if (_isBot != hero->AICharacterStatus.IsAI)
            ShowName(hero);
        var stats = &hero->CharacterStatus.Stats;
        Kills.SetCurrentValue(stats->Kills);
        Deaths.SetCurrentValue(stats->Deaths);
        Assists.SetCurrentValue(stats->Assists);
        Objectives.SetCurrentValue(stats->ObjectivesDestroyed);
        Damage.SetCurrentValue((int)stats->DamageDone);
        DamageTaken.SetCurrentValue((int)stats->DamageTaken);
        Level.SetCurrentValue(stats->Level + 1);
    }

    public void On() => (Canvas.Alpha, Visible) = (1, true);

    public void Off() => (Canvas.Alpha, Visible) = (0, false);

    private void ShowName(Character* hero) => (PlayerName.Value, _isBot) = (PlayerNames.Of(hero), hero != null && hero->AICharacterStatus.IsAI);
}
