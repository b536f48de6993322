using System.Globalization;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Asks the player now and then to rate the game, until that has been done.</summary>
public sealed class RateGame : Behaviour
{
    private const string Rated = "isAppRated";
    private const string NextTime = "timeRate";
    public string link = "[Your application store link]";

    /// <summary>Seconds that the panel for an opinion stays.</summary>
    public float autoHide = 5;

    public SceneObject? mainPanel;
    public SceneObject? ratingMarketPanel;
    public SceneObject? feedBackPanel;

    /// <summary>Shows the question if it is due. It comes back a day later.</summary>
    public void Init(DateTime datetime)
    {
        if (Preferences.GetInt(Rated) == 1)
            return;
        _ = long.TryParse(Preferences.GetString(NextTime, "0"), CultureInfo.InvariantCulture, out var next);
        var span = TimeStampToDateTime(next) - datetime;
        Log.Information(string.Create(CultureInfo.InvariantCulture, $"{span.Hours:D2}h:{span.Minutes:D2}m:{span.Seconds:D2}s"));
        if (span > TimeSpan.Zero)
        {
            HideAll();
            return;
        }
        Preferences.SetString(NextTime, DateTimeToTimeStamp(Clock.UtcNow.AddHours(24)).ToString(CultureInfo.InvariantCulture));
        Show(mainPanel);
    }

    public void HideAll() => Show(null);

    public void AcceptRating() => ShowRateMarket();

    public void ShowRateMarket()
    {
        mainPanel?.SetActive(false);
        ratingMarketPanel?.SetActive(true);
    }

    public void ShowFeedBack()
    {
        Show(feedBackPanel);
        Delay(autoHide, HideAll);
    }

    public void RateLater() => HideAll();

    public void CloseWindow(bool isRated)
    {
        mainPanel?.SetActive(false);
        Preferences.SetInt(Rated, 0);
    }

    public void RateMarket()
    {
        Application.OpenUrl(link);
        Preferences.SetInt(Rated, 1);
        HideAll();
    }

    public DateTime TimeStampToDateTime(long unixTimeStamp)
    {
        Log.Information(unixTimeStamp.ToString(CultureInfo.InvariantCulture));
        return DateTime.UnixEpoch.AddMilliseconds(unixTimeStamp);
    }

    public long DateTimeToTimeStamp(DateTime dateTime) => (long)(dateTime - DateTime.UnixEpoch).TotalMilliseconds;

    private void Show(SceneObject? panel)
    {
        mainPanel?.SetActive(panel == mainPanel && panel is not null);
        ratingMarketPanel?.SetActive(panel == ratingMarketPanel && panel is not null);
        feedBackPanel?.SetActive(panel == feedBackPanel && panel is not null);
    }
}
