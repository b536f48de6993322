using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A scripted mission. Map, roster, texts and rewards of its steps stand in the script; this adds what the menus need.</summary>
public sealed class CampaignDataAsset : LockstepAsset<CampaignData>
{
    public MissionData missionData = new();

    /// <summary>The missions that must be done first.</summary>
    public CampaignDataAsset[] PreReqs = [];

    /// <summary>It is shown as slides instead of played.</summary>
    public bool IsSlideshowMission;

    public SlideshowSlide[] Slides = [];

    /// <summary>0 takes a seed from the clock.</summary>
    public int Seed;

    public bool IsAiEnabled = true;

    public RuntimePlayer[] Players => Settings.Players;
    public List<string> UIDescriptions => Settings.UIDescriptions;
    public List<string> AnimationNames => Settings.AnimationNames;
    public List<RewardItem?> RewardItems => Settings.RewardItems;

    public RuntimeConfig GetRuntimeConfig()
    {
        var config = MissionMatch.Create(Settings, Seed != 0 ? Seed : (int)DateTime.Now.Ticks & int.MaxValue);
        config.isAIEnabled = IsAiEnabled;
        if (missionData.MapAsset is { } map)
            config.Map = map.Settings;
        return config;
    }
}

/// <summary>One page of a mission that is shown as slides.</summary>
[Storable]
public sealed class SlideshowSlide
{
    public string SlideTitle = "";
    public string SlideParagraph = "";
    public Sprite? SlideImage;
}
