using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The store's window: a tab for each page, and the hero preview that opens beside two of them.</summary>
public sealed class StoreView : WindowView
{
    public SelectableWindowGroup WindowGroup = null!;
    public Toggle FeaturedWindow = null!;
    public Toggle GoldGemsWindow = null!;
    public Toggle SeasonPassWindow = null!;
    public Toggle WatchAdWindow = null!;
    public Toggle HeroesWindow = null!;

    // States of the tab group that no tab stands for: the preview beside the heroes, and beside what is featured.
    public Selectable SkinSelectedToggle = null!;
    public Selectable SkinFeatureSelectedToggle = null!;

    /// <summary>Clears the selected skin.</summary>
    public Button BackButton = null!;

    /// <summary>Holds the cards of the heroes' page.</summary>
    public Transform HeroCards = null!;

    public EpisodeView EpisodePrefab = null!;
    public Transform EpisodesRoot = null!;
    public SceneObject EpisodesCaption = null!;

    /// <summary>Whether the preview of a selected skin opens beside the featured offers instead of the heroes.</summary>
    public bool isFeature = true;

    /// <summary>Meant for controls that are wired in files.</summary>
    public void ShowFeature(bool feature) => isFeature = feature;
}
