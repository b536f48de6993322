using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Flashes on the map where objectives are attacked or fall, and where a camp was tamed.</summary>
public sealed unsafe class MiniMapAlertManager : Behaviour
{
    public MiniMapCameraTap miniMapTap = null!;
    public ClipPlayer? NexusAttackedIcon;
    public ClipPlayer? GateDestroyedIcon;
    public ClipPlayer? GeneratorDestroyedIcon;
    public ClipPlayer? TamedCampIcon;

    protected override void OnFirstFrame()
    {
        this.Listen<EventOnShieldGenDestroyed>(GeneratorDestroyed, Until.Destroyed);
        this.Listen<EventOnGateDestroyed>(GateDestroyed, Until.Destroyed);
        this.Listen<EventOnNexusAttacked>(NexusAttacked, Until.Destroyed);
        this.Listen<EventOnCampBoostGranted>(CampTamed, Until.Destroyed);
    }

    private void GeneratorDestroyed(EventOnShieldGenDestroyed happened) => Alert(GeneratorDestroyedIcon, happened);

    private void GateDestroyed(EventOnGateDestroyed happened) => Alert(GateDestroyedIcon, happened);

    private void NexusAttacked(EventOnNexusAttacked happened) => Alert(NexusAttackedIcon, happened);

    private void CampTamed(EventOnCampBoostGranted granted)
    {
        var captor = LockstepGame.Frame!.GetCharacter(granted.target);
        var isOwn = captor != null && captor->CharacterStatus.Team == ViewHelper.localTeam;
        if ((isOwn || granted.boostData.affectEntireTeam) && ((EntityRef)granted.Camp).TryGetPrefabInstance(out var camp))
            Alert(TamedCampIcon, camp.Transform.Position);
    }

    private void Alert(ClipPlayer? marker, EventOnObjectiveEvent happened)
    {
        if (happened.Team is Team.Blue or Team.Red)
            Alert(marker, new Vector3(happened.position.X.AsFloat, 0, happened.position.Y.AsFloat));
    }

    // A nexus under fire is attacked many times a second, so a marker that is playing isn't started again.
    private void Alert(ClipPlayer? marker, Vector3 place)
    {
        if (marker is { IsPlaying: false })
            MiniMapCameraTap.Mark(marker, miniMapTap.WorldToNormalized(place));
    }
}
