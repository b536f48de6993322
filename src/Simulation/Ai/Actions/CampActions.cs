namespace Thornmaw.Simulation.AI;

/// <summary>Base of the actions that walk to a camp drawn from those that qualify.</summary>
public abstract unsafe class CampAction : ActionBase
{
    protected sealed override void Execute(Frame frame, Character* self, AIContext think)
    {
        var count = 0;
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            if (Battlefield.IsBasicCamp(camps.Current) && Qualifies(self, camps.Current))
                count++;
        }

        if (count == 0)
        {
            NoneQualifies(self);
            return;
        }

        var pick = frame.RNG->Next(0, count);
        camps = frame.GetAllCamps();
        while (camps.Next())
        {
            if (!Battlefield.IsBasicCamp(camps.Current) || !Qualifies(self, camps.Current) || pick-- > 0)
                continue;
            self->GoTo(camps.Current->Transform2D.Position);
            return;
        }
    }

    protected abstract bool Qualifies(Character* self, Camp* camp);

    protected virtual void NoneQualifies(Character* self) => self->AITarget.IsNull = true;
}

/// <summary>Walks to a living camp that the own team holds.</summary>
public sealed unsafe class GetLocalCamp : CampAction
{
    protected override bool Qualifies(Character* self, Camp* camp) =>
        !camp->CampStatus.IsDead && camp->CampStatus.Team == self->CharacterStatus.Team;
}

/// <summary>Walks to a camp that the own team doesn't hold, living or not.</summary>
public sealed unsafe class GetEnemyCamp : CampAction
{
    protected override bool Qualifies(Character* self, Camp* camp) => camp->CampStatus.Team != self->CharacterStatus.Team;
}

/// <summary>Walks to any camp but the dead ones of the own team.</summary>
public sealed unsafe class GetAnyCamp : CampAction
{
    protected override bool Qualifies(Character* self, Camp* camp) =>
        !camp->CampStatus.IsDead || camp->CampStatus.Team != self->CharacterStatus.Team;

    protected override void NoneQualifies(Character* self)
    {
    }
}
