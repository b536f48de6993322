using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Puts a character on the map of those who see it, in the colour of its team and with its health.</summary>
public sealed unsafe class LockstepMappableCharacter : LockstepMappableEntity
{
    private const float DarkerBackground = 0.4f;
    private const float StrongestPulse = 0.6f;
    private const float PulseTime = 0.5f;

    /// <summary>Shown to both teams while it lives, as buildings are.</summary>
    public bool alwaysVisible;

    public bool RotateMappable;
    public bool ColorMappable;
    public bool HeathEffectsIconFill;

    /// <summary>Glows while the player's spy drone is out.</summary>
    public bool RevealedBySpyDrone;

    public Color blueColor = new(0, 0, 1);
    public Color redColor = new(1, 0, 0);

    private bool spyDroneFade;

    public override Quaternion GetWorldRotation => RotateMappable ? Transform.Rotation : Quaternion.Identity;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventKillstreakSpawnedEvent>(OnSpawnKillstreak);
        this.Listen<EventKillstreakDestroyedEvent>(DespawnKillstreak);
    }

    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame || frame.Global->GameController.State == GameState.Setup)
            return;
        var character = frame.GetCharacter(entityPrefabRoot.EntityRef);
        IsVisible = character != null && IsKnown(character);
        if (!IsVisible)
            return;
        if (HeathEffectsIconFill && character->CharacterData.MaxHealth(frame, character) is var maximum && maximum > 0)
            IconFill = (character->CharacterStatus.Health / maximum).AsFloat;
        if (ColorMappable)
            Paint(character->CharacterStatus.Team);
        if (RevealedBySpyDrone && spyDroneFade)
            SpyDroneColor = SpyDroneColor.WithAlpha(StrongestPulse * Blend.SmoothStep(0, 1, Blend.PingPong(Clock.Now, PulseTime) / PulseTime));
    }

    private bool IsKnown(Character* character) =>
        alwaysVisible && !character->CharacterStatus.IsDead || CharacterViewVisionHandler.VisibleCheck(character);

    private void Paint(Team team)
    {
        // As in the arena, the player's side is shown in blue, whichever team it is.
        Color = team == Team.None ? Color.White : team == ViewHelper.FriendlyTeam ? blueColor : redColor;
        BackgroundColor = Color.Lerp(Color, Color.Black, DarkerBackground);
    }

    private void OnSpawnKillstreak(EventKillstreakSpawnedEvent spawned)
    {
        var frame = LockstepGame.Frame!;
        var owner = frame.GetCharacter(spawned.owner);
        var own = frame.GetCharacter(entityPrefabRoot.EntityRef);
        if (owner != null && own != null && SpyDrones.IsOwn(spawned) && owner->CharacterStatus.Team != own->CharacterStatus.Team)
            spyDroneFade = true;
    }

    private void DespawnKillstreak(EventKillstreakDestroyedEvent destroyed)
    {
        if (destroyed.owner != ViewHelper.LocalPlayerEntityRef)
            return;
        spyDroneFade = false;
        SpyDroneColor = SpyDroneColor.WithAlpha(0);
    }
}
