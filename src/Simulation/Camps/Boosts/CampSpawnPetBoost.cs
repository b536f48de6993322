namespace Thornmaw.Simulation;

/// <summary>Gives a hero a pet, or revives or heals one of the two that it has.</summary>
public sealed unsafe class CampSpawnPetBoost : ICampBoost
{
    public static readonly CampSpawnPetBoost SpawnPetBoost = new();

    public void GrantBoost(Frame frame, Camp* sender, Character* target, CampBoostData boostData)
    {
        var first = frame.GetCharacter(target->Pets[0]);
        var second = frame.GetCharacter(target->Pets[1]);
        if (first == null)
            InitPet(frame, target, 0, boostData);
        else if (second == null)
            InitPet(frame, target, 1, boostData);
        else if (first->CharacterStatus.IsDead)
            Revive(frame, first, target);
        else if (second->CharacterStatus.IsDead)
            Revive(frame, second, target);
        else
        {
            var neediest = MissingHealth(frame, second) > MissingHealth(frame, first) ? second : first;
            neediest->CharacterData.CharacterRespawned(frame, neediest);
        }
    }

    public static Character* InitPet(Frame frame, Character* hero, int slot, CampBoostData boostData)
    {
        var pet = boostData.boostReference.Instance is { } data ? data.CreateCharacter(frame, hero->CharacterStatus.Team) : null;
        if (pet == null)
            return null;
        pet->Transform2D.Position = hero->Transform2D.Position;
        pet->Owner.Ref = hero->EntityRef;
        pet->Target.Ref = hero->EntityRef;
        pet->CharacterTargeting.TargetType = hero->CharacterTargeting.PetTargetType;
        hero->Pets[slot] = pet->EntityRef;
        frame.Signals.OnCreateAI(pet->EntityRef);
        return pet;
    }

    private static void Revive(Frame frame, Character* pet, Character* hero)
    {
        pet->Transform2D.Position = hero->Transform2D.Position;
        pet->CharacterData.CharacterRespawned(frame, pet);
    }

    private static Lockstep.FP MissingHealth(Frame frame, Character* pet) =>
        pet->CharacterData.MaxHealth(frame, pet) - pet->CharacterStatus.Health;
}
