using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Tells a view that stands in the scene from the start which entity it shows.</summary>
public abstract unsafe class EnityReferenceMapper : Behaviour
{
    public EntityPrefabRoot? remappedEntityPrefab;

    protected abstract bool TryGetEntityRef(out EntityRef entity);

    protected override void OnFrame()
    {
        if (!remappedEntityPrefab.IsAlive())
        {
            Enabled = false;
            return;
        }
        if (LockstepGame.Frame is not { } frame || frame.Global->GameController.State != GameState.Running || !TryGetEntityRef(out var entity))
            return;
        remappedEntityPrefab.EntityRef = entity;
        Enabled = false;
    }
}

/// <summary>Picks the first character of a team that is of a kind.</summary>
public sealed unsafe class EnityRefCharacterMapper : EnityReferenceMapper
{
    public Team teamFilter;

    /// <summary>When set, only characters whose data has this name fit, whatever their types.</summary>
    public string assetFilter = "";

    public CharacterType typeFilter;
    public CharacterSubType subTypeFilter;

    protected override bool TryGetEntityRef(out EntityRef entity)
    {
        var characters = LockstepGame.Frame!.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.Team != teamFilter || !Fits(character->CharacterData))
                continue;
            entity = character->_entity.EntityRef;
            return true;
        }
        entity = EntityRef.None;
        return false;
    }

    private bool Fits(CharacterData data) =>
        assetFilter != "" ? data.Name == assetFilter : data.Type() == typeFilter && data.SubType() == subTypeFilter;
}
