using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The body of a gate. Its door opens for living heroes of its own team.</summary>
public sealed class GateViewVisual : Behaviour
{
    private static readonly int Open = Animator.Hash("Open");

    /// <summary>The door is open while a hero of its team stands in this part of the ground, x and z from the gate.</summary>
    public Vector2 minBoundsCorner = new(-5, -5);

    public Vector2 maxBoundsCorner = new(5, 5);
    public SceneObject? DestroyableGateMeshParent;
    public SceneObject? shieldObject;

    /// <summary>What lights up when somebody aims at the gate.</summary>
    public SceneObject[] HighlightableMeshes = [];

    public Animator? gateAnimator;

    private Team team;

    // True at first, so that the door shuts in the first frame unless a hero stands there.
    private bool gateOpen = true;

    public void ShieldOff() => shieldObject?.SetActive(false);

    public void Die()
    {
        DestroyableGateMeshParent?.SetActive(false);
        ShieldOff();
    }

    public void Restore(Team owner, bool shielded)
    {
        team = owner;
        DestroyableGateMeshParent?.SetActive(true);
        shieldObject?.SetActive(shielded);
    }

    protected override void OnFrame()
    {
        var open = team != Team.None && IsAwaited(team == Team.Blue ? ViewHelper.blueHeroViews : ViewHelper.redHeroViews);
        if (open == gateOpen)
            return;
        gateOpen = open;
        gateAnimator?.SetBool(Open, open);
    }

    private bool IsAwaited(List<HeroView> heroes)
    {
        foreach (var hero in heroes)
        {
            if (!hero.IsDead && GroundArea.Holds(minBoundsCorner, maxBoundsCorner, hero.Transform.Position - Transform.Position))
                return true;
        }
        return false;
    }
}
