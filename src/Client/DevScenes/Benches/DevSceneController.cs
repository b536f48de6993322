using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>The fatality bench: buttons play a fatality between two characters, and the digit keys move a health bar.</summary>
public sealed class DevSceneController : Behaviour
{
    public ImpactHealthbar? healthbar;
    public FatalityWrapper killer = new();
    public FatalityWrapper target = new();
    public FatalityDataAsset? fatality;
    public bool useAlt;

    private Sequence? attackSequence;
    private Sequence? gotHitSequence;

    public void UseFatality()
    {
        if (fatality is null || killer.character is not { ActiveSelf: true } || target.character is null)
            return;
        if (!target.character.ActiveSelf)
            target.Respawn();
        (attackSequence, gotHitSequence) = useAlt ? (fatality.Attack_Alt, fatality.GotHit_Alt) : (fatality.Attack, fatality.GotHit);
        killer.PlayAsKiller(attackSequence, target.character);
        target.PlayAsTarget(gotHitSequence, killer.character, killer.renderer);
    }

    public void KillCharacter() => target.PlayAsTarget(null, killer.character, killer.renderer);

    public void RespawnCharacter() => target.Respawn();

    protected override void OnFrame()
    {
        if (healthbar is null || PressedValue() is not { } value)
            return;
        if (Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightAlt))
            healthbar.SetHealthPercent(value);
        else
            healthbar.AddImpact(value);
    }

    private static float? PressedValue()
    {
        for (var digit = 0; digit <= 9; digit++)
            if (Devices.KeyDown(Key.Keypad0 + digit) || Devices.KeyDown(Key.Digit0 + digit))
                return digit / 10f;
        return Devices.KeyDown(Key.Return) || Devices.KeyDown(Key.KeypadEnter) ? 1 : null;
    }

    /// <summary>One character of the bench.</summary>
    [Storable]
    public sealed class FatalityWrapper
    {
        public SceneObject? character;
        public Renderer? renderer;
        public string animT_Fatality_Name = "";
        public string animB_IsDead_Name = "";
        public DeathParticlesEffect? deathParticlesEffect;
        public Renderer? orientationRing;

        private Animator? animator;
        private GraphicsMap? graphicsMap;
        private TargetMap? targetMap;
        private SequenceController? sequenceController;

        public void PlayAsKiller(Sequence? sequence, SceneObject other)
        {
            if (!FindParts())
                return;
            animator?.ResetTrigger(animT_Fatality_Name);
            animator?.SetTrigger(animT_Fatality_Name);
            sequenceController?.Play(sequence, character!, other);
        }

        public void PlayAsTarget(Sequence? sequence, SceneObject? other, Renderer? killerRenderer)
        {
            if (!FindParts())
                return;
            sequenceController?.Play(sequence, character!, other);
            deathParticlesEffect?.SetKiller(killerRenderer);
            animator?.SetBool(animB_IsDead_Name, true);
            orientationRing?.SceneObject.SetActive(false);
            AttackTargetReticle.SetAttackTarget.Invoke(null);
        }

        public void Respawn()
        {
            if (!FindParts())
                return;
            targetMap?.Targets.GetValueOrDefault(EffectTarget.None)?.SceneObject.SetActive(true);
            graphicsMap?.SetGraphicsEnabled(true);
            orientationRing?.SceneObject.SetActive(true);
            animator?.SceneObject.SetActive(true);
            animator?.SetBool(animB_IsDead_Name, false);
            deathParticlesEffect?.Enabled = true;
        }

        private bool FindParts()
        {
            if (character is null)
                return false;
            animator ??= character.GetComponentInChildren<Animator>(includeInactive: true);
            graphicsMap ??= character.GetComponent<GraphicsMap>();
            targetMap ??= character.GetComponent<TargetMap>();
            sequenceController ??= character.GetComponent<SequenceController>();
            return true;
        }
    }
}
