namespace Thornmaw.Client;

/// <summary>The names of bots, unless the server's title data has "BotNames".</summary>
internal static class BuiltInBotNames
{
    public static IReadOnlyList<string> All { get; } =
    [
        "Mossback", "Fernfang", "Quillo", "Tarpit", "Briarwing", "Oxbow", "Zephyrix", "Snaggle", "Rootrot", "Duskhorn", "Pebblz",
        "Vinewick", "Gristle", "Thistle9", "Marrow", "Kestrel7", "Bogbean", "Swampy", "Hollowjaw", "Rustle", "Canopy", "Tangle", "Nettle",
        "Barkley", "Flintlok", "Scrubby", "Ashpaw", "Mirefoot", "Tusker", "Plumage", "Lichen", "Wildoat", "Sapphyra", "Crags", "Burrow",
        "Longtail", "Dewclaw", "Ravine", "Echoes", "Sunspot", "Thicket", "Gale77", "Quartz", "Hornet", "Bramble", "Skitter", "Fossilia",
        "Amberly", "Raptorix", "Juniper", "Stomper", "Gnarl", "Pterry", "Spriggan", "Cinder", "Moonmoth", "Driftwd", "Puddles", "Talon42",
        "Ridgeway", "Saurian", "Frostbud", "Clawdia", "Rexanne", "Dinomite", "Boulderz", "Chomper", "Sedgy", "Orchidea", "Palmetto",
        "Scales", "Bonsai", "Fangwort", "Trilobyte", "Nimbus", "Torrent", "Cobalt", "Maizie", "Ochre", "Verdigris", "Zigzag", "Wasabi",
        "Yarrow", "Umbra", "Tinder", "Saffron", "Rumble", "Quake", "Pickle", "Onyxx", "Noodle", "Mango", "Lotus", "Kiwis", "Jasper",
        "Indigo", "Hazel", "Ginkgo", "Figgy3", "Elder", "Dandy", "Cactus", "Biscuit", "Acorn", "Wombat", "Peaty",
    ];
}
