using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Finds what players see and hear of the match's content. The file "looks/NAME" describes the content of that name, and
/// "views/NAME" is the template of the view; all heroes share "views/hero".
/// </summary>
public static class Looks
{
    private static readonly Dictionary<int, EntityPrefabRoot?> Views = [];
    private static readonly Dictionary<int, DataAsset?> Known = [];

    static Looks() => GameLoop.WasReset += Forget;

    /// <summary>The template of the view; nothing when it has none.</summary>
    public static EntityPrefabRoot? ViewOf(EntityPrefab prefab)
    {
        if (Views.TryGetValue(prefab.Id, out var view))
            return view;
        view = Resources.Load<EntityPrefabRoot>("views/" + prefab.Name);
        if (view == null && Resources.Load<HeroDataAsset>("looks/" + prefab.Name) != null)
            view = Resources.Load<EntityPrefabRoot>("views/hero");
        return Views[prefab.Id] = view;
    }

    /// <summary>The looks of a piece of content; nothing when it has none of that kind.</summary>
    public static T? Of<T>(AssetObject? content) where T : DataAsset
    {
        if (content == null)
            return null;
        if (!Known.TryGetValue(content.Id, out var look))
            Known[content.Id] = look = Resources.Load<DataAsset>("looks/" + content.Name);
        return look as T;
    }

    /// <summary>Loads everything that a match may show, so that nothing halts the play when it is first seen.</summary>
    public static void Prepare()
    {
        foreach (var content in AssetDatabase.Current.All)
        {
            if (content is EntityPrefab prefab)
                ViewOf(prefab);
            else if (content is AbilityData or CampData)
                Of<DataAsset>(content);
        }
    }

    private static void Forget()
    {
        Views.Clear();
        Known.Clear();
    }
}
