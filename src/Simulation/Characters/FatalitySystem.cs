namespace Thornmaw.Simulation;

/// <summary>Keeps a killer from using abilities until its fatality move is over, and then heals it.</summary>
public sealed unsafe class FatalitySystem : SystemBase, ISignalOnCharacterUseFatality
{
    public override void Update(Frame frame)
    {
        if (frame.Global->GameController.State != GameState.Running)
            return;
        var fatalities = frame.GetAllFatalities();
        while (fatalities.Next())
        {
            var fatality = fatalities.Current;
            if (fatality->Timer >= 0)
                fatality->Timer -= frame.DeltaTime;
            if (fatality->Timer < 0)
                End(frame, fatality);
        }
    }

    public void OnCharacterUseFatality(
        Frame frame, EntityRefCharacter characterRef, EntityRefCharacter targetRef, AssetRefFatalityData fatalityRef)
    {
        var killer = frame.GetCharacter(characterRef);
        if (killer == null || fatalityRef.Asset is not { } data)
            return;
        var fatality = frame.CreateFatality();
        if (fatality == null)
            return;

        var sequence = data.AttackSequenceData;
        fatality->Sender = characterRef;
        fatality->Target = targetRef;
        fatality->FatalityData = data;
        fatality->Timer = sequence.AttackDuration + sequence.RampUpDuration;
        if (sequence.StopMovement)
        {
            killer->AbilityStatus.MovementLockTimer = sequence.StopDuration;
            killer->AbilityStatus.AbilityLockingMovement = true;
        }
        killer->AbilityStatus.AbilityUseLocked = true;
    }

    /// <summary>Whether the character is still busy with a fatality move.</summary>
    public static bool IsPlaying(Frame frame, EntityRef killer)
    {
        var fatalities = frame.GetAllFatalities();
        while (fatalities.Next())
            if (fatalities.Current->Timer >= 0 && fatalities.Current->Sender == killer)
                return true;
        return false;
    }

    private static void End(Frame frame, Fatality* fatality)
    {
        frame.DestroyFatality(fatality);
        var killer = frame.GetCharacter(fatality->Sender);
        if (killer == null)
            return;
        if (!IsPlaying(frame, fatality->Sender))
            killer->AbilityStatus.AbilityUseLocked = false;
        var health = fatality->FatalityData.HealthGainedByFatality;
        if (health > 0)
            killer->CharacterData.CharacterDamaged(frame, killer, killer->EntityRef, -health, null, ignoreArmor: false);
    }
}
