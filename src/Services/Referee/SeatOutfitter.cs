using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Gives each seat what its player has chosen and owns, and the boosts that the title's balancing makes of the bought ranks.
/// Claims are corrected and not refused: a refusal would let one member stop the match for all.
/// </summary>
internal sealed class SeatOutfitter(ServerContent content, AccountBook book, Action<string> log)
{
    /// <param name="config">Has passed the <see cref="ConfigurationCheck"/>.</param>
    public void Outfit(RuntimeConfig config, Room room)
    {
        var (humans, bots) = (new List<RuntimePlayer>(), new List<RuntimePlayer>());
        for (var seat = 0; seat < config.MaxPlayers; seat++)
        {
            if (ConfigurationCheck.HasHero(config.Players![seat]))
            {
                var human = config.Players[seat];
                Outfit(human, room.MemberOf(human.actorID)!);
                humans.Add(human);
                // The same values go into the roster, from which the hero takes them while its player is away.
                config.aiPlayers?[seat] = human;
                continue;
            }
            config.Players[seat] = new();
            if (config.aiPlayers?[seat] is { } bot)
            {
                (bot.ProfileStatBoosts, bot.KillstreakData) = (default, default);
                bots.Add(bot);
            }
        }
        var (master, rating) = (book.Get(room.Master!.Account), room.Options.CustomRoomProperties.GetValueOrDefault(RoomKeys.Rating) as int?);
        var modifiers = Json.Read<SerializableStatModifiers>(content.TitleData.GetValueOrDefault("StatModifiers", "{}"))?.ToList(log) ?? [];
        // Newcomers get weak bots, so that they win. Where players meet players, such a bot would lose the match for its team.
        var gamesPlayed = room.Matched?.Values.Distinct().Count() > 1 ? int.MaxValue : master.MatchesPlayed;
        StatModifier.ApplyAll([.. humans], [.. bots], modifiers, new(gamesPlayed, config.Seed, rating));
    }

    private void Outfit(RuntimePlayer seat, RoomMember member)
    {
        var account = book.Get(member.Account);
        var owned = account.Inventory.ConvertAll(item => item.ItemId).FindAll(item => content.FindGood(item) is not null);
        var skin = member.Skin ?? seat.CharacterData.Guid!;
        var skins = owned.FindAll(item => content.HeroOf(item) is not null);
        if (!skins.Contains(skin))
            skin = skins.Find(other => content.HeroOf(other) == content.HeroOf(skin)) ?? skins.FirstOrDefault() ?? FirstSkinOfAll;
        var killstreak = member.Killstreak ?? seat.KillstreakData.Guid ?? "";
        var ranks = account.Mods;

        seat.Username = book.PublicNameOf(member.Account);
        seat.ProfileLevel = account.Level;
        seat.CharacterData = new() { Guid = skin };
        seat.KillstreakData = new() { Guid = owned.Contains(killstreak) && content.MatchAssets.FindOrNull(killstreak) is KillstreakData ? killstreak : null };
        seat.ProfileStatBoosts = new() { ArmorMod = ranks.Armor, AttackMod = ranks.Attack, HealthMod = ranks.Health, SpeedMod = ranks.Speed };
    }

    /// <summary>For an account that has never fetched what new players get.</summary>
    private string FirstSkinOfAll => content.Start.Items.First(item => content.HeroOf(item) is not null);
}
