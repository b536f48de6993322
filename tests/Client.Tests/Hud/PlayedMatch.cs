using System.Numerics;
using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>A real match in the real scene, played through the devices at 60 frames a second.</summary>
public abstract unsafe class PlayedMatch : OnlineGame
{
    protected static Character* Hero => ViewHelper.GetLocalLockstepCharacter();

    internal static MobaAbilityButtonsManager Controls => Objects.Find<MobaAbilityButtonsManager>()!;

    /// <summary>Opens the match and waits until play begins.</summary>
    protected static void Open(string hero, string killstreak = "mortar", ProfileStatBoosts boosts = default)
    {
        Introduce(hero, killstreak, boosts, showsLand: false);
        Begin();
    }

    protected static void Begin()
    {
        Until(() => CharacterView.GetLockstepGameState() == GameState.Running);
        Frames(2);
    }

    /// <summary>Opens the match and waits until the heroes stand ready.</summary>
    protected static void Introduce(string hero, string killstreak = "mortar", ProfileStatBoosts boosts = default, bool showsLand = true,
        string map = "broken-canopy")
    {
        MatchContent.Load();
        var config = BotMatch.Create(7, map, AssetDatabase.Current.Find<HeroData>(hero));
        config.Players![0].KillstreakData = AssetDatabase.Current.Find<KillstreakData>(killstreak);
        config.Players[0].ProfileStatBoosts = boosts;
        // From the menu, as players come: a scene that is open when the game boots is prepared in another way.
        Scenes.Load("Menu");
        Frames(4);
        DirectMatch.Open(config, showsLand);
        Until(() => ViewHelper.localPlayerView.IsAlive());
        Frames(2);
    }

    /// <summary>Where something of the interface is on the screen.</summary>
    internal static Vector2 PlaceOf(string path)
    {
        var place = Controls.Transform.Find(path) as RectTransform;
        Assert.True(place != null, $"There is no '{path}' among the controls.");
        return place.ScreenRect.Center;
    }

    /// <summary>Where a place on the ground near the hero is on the screen.</summary>
    internal static Vector2 ScreenPointOf(Vector2 fromHero) =>
        Camera.Main!.WorldToScreen(ViewHelper.localPlayerView!.Transform.Position + new Vector3(fromHero.X, 0, fromHero.Y));

    /// <summary>Where the newest area that the player's hero has made lies, from the hero; null when there is none.</summary>
    protected static Vector2? NewestArea()
    {
        Vector2? found = null;
        var all = LockstepGame.Frame!.GetAllAbilities();
        while (all.Next())
        {
            if (all.Current->Sender != Hero->EntityRef || all.Current->AbilityData is not AOEAbilityData)
                continue;
            var way = all.Current->Transform2D.Position - Hero->Transform2D.Position;
            found = new(way.X.AsFloat, way.Y.AsFloat);
        }
        return found;
    }

    /// <summary>Fills the meter of the player's killstreak.</summary>
    protected static Killstreak* Charge()
    {
        var all = LockstepGame.Frame!.GetAllKillstreaks();
        while (all.Next())
        {
            var killstreak = all.Current;
            if (killstreak->owner != Hero->EntityRef)
                continue;
            killstreak->killstreakState.chargeMeter = killstreak->killstreakBehaviour.requirement;
            // The client is told that the meter is full only when the cooldown ends, so that ends in the next tick.
            killstreak->killstreakState.cooldownTimer = FP.FromRaw(1);
            Frames(3);
            return killstreak;
        }
        throw new InvalidOperationException("The player has no killstreak.");
    }

    /// <summary>The first character that is made of that piece of content and not on the player's team.</summary>
    protected static Character* Foe(string name)
    {
        var all = LockstepGame.Frame!.GetAllCharacters();
        while (all.Next())
        {
            if (all.Current->CharacterData.Name == name && all.Current->CharacterStatus.Team != Hero->CharacterStatus.Team)
                return all.Current;
        }
        throw new InvalidOperationException($"There is no '{name}'.");
    }

    protected static CharacterView ViewOf(Character* character) => ViewHelper.EntityRefToCharacterView[character->EntityRef];

    /// <summary>A real death between two ticks.</summary>
    protected static void Kill(Character* victim, Character* killer, AbilityData? with = null) =>
        StagedEvents.Raise(_ => victim->CharacterData.CharacterDeath(LockstepGame.Frame!, victim, killer->EntityRef, with));

    /// <summary>The player's hero uses an ability, whether or not it has it.</summary>
    protected static void Use(string ability, FPVector2 aim) => StagedEvents.Raise(_ =>
        LockstepGame.Frame!.Signals.OnCharacterUseAbility(Hero->EntityRef, AssetDatabase.Current.Find<AbilityData>(ability), 0, aim));

    /// <summary>Makes a component that is set up before it wakes, as those of a template are.</summary>
    protected static T Build<T>(Action<T>? setUp = null, Transform? parent = null) where T : Component, new()
    {
        var part = new SceneObject(typeof(T).Name, parent, active: false).AddComponent<T>();
        setUp?.Invoke(part);
        part.SceneObject.SetActive(true);
        return part;
    }

    /// <summary>Puts a bot of the other side next to the player's hero, where it can only stand and suffer.</summary>
    protected static Character* Face(int x, int y)
    {
        var all = LockstepGame.Frame!.GetAllCharacters();
        while (all.Next())
        {
            var enemy = all.Current;
            if (enemy->CharacterData is not HeroData || enemy->CharacterStatus.Team == Hero->CharacterStatus.Team)
                continue;
            enemy->Transform2D.Position = Hero->Transform2D.Position + new FPVector2(x, y);
            return enemy;
        }
        throw new InvalidOperationException("There is no enemy.");
    }
}
