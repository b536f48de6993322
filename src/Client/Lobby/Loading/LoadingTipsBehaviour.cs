using System.Collections;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Shows the tips from the server's title data on a text, in random order, and fades each in and out.</summary>
public sealed class LoadingTipsBehaviour : View
{
    internal const string DefaultLanguage = "en-US";

    /// <summary>The opacity of a tip over its seconds on the screen. The last key ends the tip.</summary>
    public Curve AlphaOverLifetime = new();

    public Text? text;

    [Inject] public PlayerAccountData? playerData { get; set; }
    [Inject] public TitleData? titleData { get; set; }

    /// <summary>The tips in the account's language; null when the title has none in it.</summary>
    public static List<string>? TipsFor(PlayerAccountData account, TitleData title) => title.LoadingTips?.GetValueOrDefault(LanguageOf(account));

    protected override void OnEnabled()
    {
        base.OnEnabled();
        text ??= GetComponent<Text>();
        if (text == null)
        {
            Log.Error("Cannot link with Text", this);
            Enabled = false;
            return;
        }
        text.Value = "";
        StartRoutine(ShowTips(text));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopAllRoutines();
    }

    private static string LanguageOf(PlayerAccountData account) => string.IsNullOrEmpty(account.LanguageFamily) ? DefaultLanguage : account.LanguageFamily;

    private IEnumerator ShowTips(Text label)
    {
        while (playerData == null || titleData is not { PromiseLoaded.IsPending: false })
            yield return null;
        if (TipsFor(playerData, titleData) is not { } tips)
        {
            Log.Error($"Cannot use Loading tips for the Language Family {LanguageOf(playerData)}, TitleData does not support that language", this);
            yield break;
        }
        var lifetime = AlphaOverLifetime.Keys.Select(static key => key.Time).DefaultIfEmpty().Max();
        while (tips.Count > 0)
        {
            foreach (var tip in tips.Shuffle())
            {
                label.Value = tip;
                for (var seconds = 0f; seconds < lifetime; seconds += Clock.SmoothFrameTime)
                {
                    label.Color = label.Color with { A = AlphaOverLifetime.Evaluate(seconds) };
                    yield return null;
                }
                yield return null;
            }
        }
    }
}
