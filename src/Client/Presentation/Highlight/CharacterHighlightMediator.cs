using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw;

/// <summary>Tells a character's highlight of the blows, boosts and choices of target that concern it.</summary>
public sealed class CharacterHighlightMediator : Mediator
{
    private Transform viewTransform = null!;

    [Inject] public CharacterHighlightView View { get; set; } = null!;

    protected override void OnRegister()
    {
        viewTransform = SceneObject.GetComponentInParent<CharacterView>()?.Transform ?? Transform;
        this.Listen<EventOnCharacterDamaged>(OnCharacterDamaged, Until.Destroyed);
        this.Listen<EventOnCampBoostGranted>(OnCampBoostGranted, Until.Destroyed);
        Listen(AttackTargetReticle.SetAttackTarget, OnTargetSelected, Until.Destroyed);
    }

    private void OnCharacterDamaged(EventOnCharacterDamaged damaged)
    {
        if (View.IsActiveAndEnabled && View.EntityRef == (EntityRef)damaged.Character)
            View.OnCharacterDamaged(damaged.Sender, damaged.Damage.AsFloat);
    }

    private void OnCampBoostGranted(EventOnCampBoostGranted granted)
    {
        if (View.IsActiveAndEnabled && ViewHelper.IsLocalPlayer(granted.target))
            View.OnCharacterBuffed(granted.boostData.boostType);
    }

    private void OnTargetSelected(Transform? target)
    {
        if (View.IsActiveAndEnabled)
            View.IsTargeted = target != null && (ViewHelper.localPlayerView.IsAlive() ? TargetedSquad.Contains(View.EntityRef) : target == viewTransform);
    }
}
