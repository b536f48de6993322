using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>A skin that a bot may wear, by its item id.</summary>
public sealed record ClassSkin(string Skin);

/// <summary>Chooses the bots' skins: if possible, ones that nobody in the player's group and no other bot has.</summary>
public sealed class BotSkinChooser
{
    [Inject] public GameDataManager GameDataManager { get; set; } = null!;
    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;

    /// <summary>Every skin of every hero.</summary>
    public List<ClassSkin> CharacterList { get; } = [];

    private IEnumerable<SkinDataAsset> Skins => GameDataManager.Heros.SelectMany(static hero => hero.Skins).Distinct();

    public void PopulateAll()
    {
        CharacterList.Clear();
        CharacterList.AddRange(Skins.Select(static skin => new ClassSkin(skin.CatalogItem.ItemId)));
    }

    /// <summary>When no skin is free any more, one is worn twice: a bot without a skin would stop the match for everybody.</summary>
    public ClassSkin GetRandomClassSkin(IReadOnlyList<MockRelayPlayer> botsInProgress)
    {
        var free = CharacterList.FindAll(entry => !MatchMakingService.IsSkinTaken(entry.Skin)
            && entry.Skin != MatchMakingService.Screen?.ApprovedSkinId
            && !botsInProgress.Any(bot => bot.Skin == entry.Skin));
        var candidates = free.Count > 0 ? free : CharacterList;
        return candidates[Dice.Range(0, candidates.Count)];
    }

    public SkinDataAsset? GetSkinForHero(string? skinId) => Skins.FirstOrDefault(skin => skin.CatalogItem.ItemId == skinId);

    public HeroDataAsset? GetHeroDataAsset(string? skinId) =>
        GameDataManager.Heros.FirstOrDefault(hero => hero.Skins.Any(skin => skin.CatalogItem.ItemId == skinId));
}
