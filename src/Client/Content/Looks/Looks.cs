using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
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
    private static readonly Dictionary<int, LockstepAsset?> Bare = [];
    private static readonly Dictionary<Type, object> Lists = [];

    static Looks() => GameLoop.WasReset += Forget;

    /// <summary>Names, pictures and tags as they came with the game, for as long as no server has said otherwise.</summary>
    internal static CatalogueTexts ShippedTexts => field ??= new(Content.PathOf("server"));

    /// <summary>The template of the view; null when it has none.</summary>
    public static EntityPrefabRoot? ViewOf(EntityPrefab prefab)
    {
        if (Views.TryGetValue(prefab.Id, out var view))
            return view;
        view = Resources.Load<EntityPrefabRoot>("views/" + prefab.Name);
        if (view == null && Resources.Load<HeroDataAsset>("looks/" + prefab.Name) != null)
            view = Resources.Load<EntityPrefabRoot>("views/hero");
        return Views[prefab.Id] = view;
    }

    /// <summary>The looks of a piece of content; null when it has none of that kind.</summary>
    public static T? Of<T>(AssetObject? content) where T : DataAsset
    {
        if (content is null or EntityPrefab)
            return null;
        if (!Known.TryGetValue(content.Id, out var look))
            Known[content.Id] = look = Resources.Load<DataAsset>("looks/" + content.Name);
        return look as T;
    }

    /// <summary>The data asset of a piece of content. Abilities, camps, characters and killstreaks have one even without a file.</summary>
    public static LockstepAsset? Wrapper(AssetObject? content)
    {
        if (content == null)
            return null;
        if (Of<LockstepAsset>(content) is { } look)
            return look;
        if (Bare.TryGetValue(content.Id, out var bare))
            return bare;
        return Bare[content.Id] = content switch
        {
            AbilityData => new AbilityDataAsset { Name = content.Name },
            CampData => new CampDataAsset { Name = content.Name },
            CharacterData => new CharacterDataAsset { Name = content.Name },
            KillstreakData => new KillstreakDataAsset { Name = content.Name },
            _ => null,
        };
    }

    /// <summary>The data asset of a GUID or item id; null for an unknown one.</summary>
    public static LockstepAsset? Wrapper(string? guid) => Wrapper(MatchContent.Find(guid));

    /// <summary>All data assets of a kind, in the order of the asset database.</summary>
    public static IReadOnlyList<T> Wrappers<T>() where T : class
    {
        if (Lists.TryGetValue(typeof(T), out var known))
            return (T[])known;
        MatchContent.Prepare();
        return (T[])(Lists[typeof(T)] = AssetDatabase.Current.All.Select(Wrapper).OfType<T>().ToArray());
    }

    /// <summary>Loads what a match shows of a piece of content, so that the game doesn't stutter when it is first seen.</summary>
    public static void Prepare(AssetObject content)
    {
        if (content is EntityPrefab prefab)
            ViewOf(prefab);
        else if (content is AbilityData or CampData)
            Of<DataAsset>(content);
    }

    private static void Forget()
    {
        Views.Clear();
        Known.Clear();
        Bare.Clear();
        Lists.Clear();
    }
}
