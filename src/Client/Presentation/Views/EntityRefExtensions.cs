using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Finds the view of an entity.</summary>
public static class EntityRefExtensions
{
    public static bool TryGetPrefabInstance(this EntityRef entity, [NotNullWhen(true)] out EntityPrefabRoot? rootscript)
    {
        if (BrakkaEntityPrefabViewUpdater.TryGetEntityPrefab(entity, out rootscript) && rootscript.IsAlive())
            return true;
        rootscript = null;
        return false;
    }

    public static bool TryGetCharacterView(this EntityRef entity, [NotNullWhen(true)] out CharacterView? characterViewScript)
    {
        characterViewScript = entity.TryGetPrefabInstance(out var root) ? root.GetComponent<CharacterView>() : null;
        return characterViewScript.IsAlive();
    }

    public static bool TryGetCharacterView(this EntityRefCharacter entity, [NotNullWhen(true)] out CharacterView? characterViewScript) =>
        ((EntityRef)entity).TryGetCharacterView(out characterViewScript);
}
