using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Plays the reaction of a character that an ability hits.</summary>
public interface IGotHit
{
    void OnGotHit(SequenceController? controller, SceneObject source, SceneObject? target);
}

/// <summary>A reaction to hits that templates can name.</summary>
public abstract class GotHitImpl : Behaviour, IGotHit
{
    public abstract void OnGotHit(SequenceController? controller, SceneObject source, SceneObject? target);
}

/// <summary>The same reaction for every rig.</summary>
public sealed class GotHitGeneric : GotHitImpl
{
    public Sequence? GotHitSequence;

    public override void OnGotHit(SequenceController? controller, SceneObject source, SceneObject? target) =>
        controller?.Play(GotHitSequence, source, target);
}

/// <summary>The reaction of one kind of rig.</summary>
[Storable]
public sealed class RigBasedSequence
{
    public AnimatorController? AnimatorRig;
    public Sequence? GotHitSequence;
}

/// <summary>A reaction of its own for each kind of rig.</summary>
public sealed class GotHitRigBased : GotHitImpl
{
    public List<RigBasedSequence> GotHitSequence = [];

    public override void OnGotHit(SequenceController? controller, SceneObject source, SceneObject? target)
    {
        if (controller?._animator.OrNothing()?.Controller is not { } rig)
            return;
        Log.Information("Hit controller with rig: " + rig.Name);
        foreach (var reaction in GotHitSequence)
        {
            if (reaction.AnimatorRig != rig)
                continue;
            controller.Play(reaction.GotHitSequence, source, target);
            return;
        }
    }
}
