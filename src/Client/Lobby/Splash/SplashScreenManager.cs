using System.Collections;
using System.Globalization;
using System.Text.Json;
using Corvane.AssetBundles;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Runs the first screen: looks whether the asset server answers, offers to download what is new there, and opens the menu.
/// </summary>
public sealed class SplashScreenManager : Behaviour
{
    private const string SizePlaceholder = "[Size]";
    private const string ReasonPlaceholder = "[Reason]";

    /// <summary>Shown when the player goes on without downloading.</summary>
    public SceneObject? BundleLoading;

    /// <summary>Says that the game is busy connecting.</summary>
    public SceneObject? Networking;

    public SceneObject? BundleAlert;
    public Button? BundleAlertContinue;
    public Button? BundleAlertExit;
    public Button? BundleAlertTryAgain;

    /// <summary>The panel that follows a download.</summary>
    public SceneObject? BundleUI;

    public ProgressBar? ProgressBar;
    public Text? FileProgressText;
    public Text? FileMaxText;
    public Text? FileInfo;
    public Text? TittleInfo;

    public string sceneMain = "";

    /// <summary>The offer to download. "[Size]" stands for the size, and is left empty until that is known.</summary>
    public string textInfo = "";

    public string textTitleDownload = "";
    public string textTitleConnect = "";
    public string textConnection = "";

    /// <summary>Title and text for other faults. In the text, "[Reason]" stands for what went wrong.</summary>
    public string textTitleFault = "";

    public string textFault = "";

    private List<BundleManifestItem> _bundleManifestItems = [];
    private AssetBundleService _service = null!;
    private Routine? _check;
    private Routine? _download;
    private bool _awaitsManifest;
    private bool _hasFailed;
    private bool _opensMenu;
    private long sizes;

    /// <summary>Begins to connect, or tries again.</summary>
    public void StarCheckNetwork()
    {
        if (_check is not { IsRunning: true })
            StartRoutine(CheckNetwork(), out _check);
    }

    /// <summary>Downloads the missing bundles. Does nothing if there are none, or if a download is running already.</summary>
    public void OnBundlerAlertContinue()
    {
        if (_opensMenu || _bundleManifestItems.Count == 0 || _download is { IsRunning: true })
            return;
        Log.Information("Continue Clicked");
        BundleAlert!.SetActive(false);
        BundleUI!.SetActive(true);
        StartRoutine(Download(), out _download);
    }

    /// <summary>Opens the menu without downloading anything.</summary>
    public void OnBundlerAlertExit()
    {
        BundleAlert!.SetActive(false);
        BundleLoading!.SetActive(true);
        OpenMenu();
    }

    protected override void OnCreated() => BatterySaverToggle.Apply();

    protected override void OnFirstFrame()
    {
        Log.Information($"Current Version is: {BundleVersionCode.GetBundleVersion()}");
        BundleAlertExit!.OnClick.AddListener(OnBundlerAlertExit);
        BundleAlertContinue!.OnClick.AddListener(OnBundlerAlertContinue);
        BundleAlertTryAgain!.OnClick.AddListener(StarCheckNetwork);
        GetComponent<ControllerButtonInputDispatcher>()?.OnButtonPressed.AddListener(_ => OnBundlerAlertContinue());
        _service = AssetBundleManager.Instance.Service;
        _service.OnManifest.AddListener(OnManifest);
        _service.OnFileSize.AddListener(OnFileSize);
        _service.OnProgress.AddListener(OnProgress);
        _service.OnBundleLoadError.AddListener(OnError);
        StarCheckNetwork();
        StartRoutine(Scenes.Prepare(sceneMain));
    }

    // The service outlives this screen.
    protected override void OnDestroyed()
    {
        _service?.OnManifest.RemoveListener(OnManifest);
        _service?.OnFileSize.RemoveListener(OnFileSize);
        _service?.OnProgress.RemoveListener(OnProgress);
        _service?.OnBundleLoadError.RemoveListener(OnError);
    }

    private IEnumerator CheckNetwork()
    {
        sizes = 0;
        BundleUI!.SetActive(false);
        BundleAlert!.SetActive(false);
        Networking!.SetActive(true);
        ShowButtons(canContinue: true);
        using var request = WebRequest.Get(_service.ManifestUrl);
        request.TimeoutSeconds = 5;
        // Uses the real clock, because the game's own falls behind in a long first frame, which would make the wait longer.
        var begin = Clock.RealSinceStart;
        yield return Wait.Until(() => Clock.RealSinceStart >= begin + 1);
        yield return request.Send();
        if (request.Error != "")
        {
            ShowFault(textTitleConnect, textConnection);
            yield break;
        }
        TittleInfo!.Value = textTitleDownload;
        ShowSize("");
        StartRoutine(EstimateSize());
        _awaitsManifest = true;
        StartRoutine(_service.GetManifest());
    }

    private IEnumerator EstimateSize()
    {
        var check = _check;
        using var request = WebRequest.Get(_service.ManifestUrl);
        yield return request.Send();
        if (check != _check)
            yield break;
        if (request.Error != "")
            Log.Information("Error");
        else if (request.Text != "")
            foreach (var item in Items(request.Text))
                StartRoutine(AddSize(item));
    }

    private IEnumerator AddSize(BundleManifestItem item)
    {
        var check = _check;
        using var request = WebRequest.Head(_service.ComposeUrl(item.BundleName));
        yield return request.Send();
        if (check != _check)
            yield break;
        if (request.Error != "")
        {
            Log.Information($"Error While Getting Length: {request.Error}");
            ShowSize("");
            yield break;
        }
        sizes += Length(request.GetHeader("Content-Length"));
        ShowSize(ByteSize.SizeSuffix(sizes, 1));
    }

    private void ShowSize(string size) => FileInfo!.Value = textInfo.Replace(SizePlaceholder, size);

    private IEnumerator Download()
    {
        _hasFailed = false;
        foreach (var item in _bundleManifestItems)
        {
            ProgressBar!.Value = 0;
            yield return StartRoutine(_service.DownloadBundle(this, item.BundleName, item.BundleVersion));
            if (_hasFailed)
                yield break;
        }
        BundleUI!.SetActive(false);
        OpenMenu();
    }

    private void OnManifest(List<BundleManifestItem> bundleList)
    {
        Log.Information("Manifest Received");
        _awaitsManifest = false;
        _bundleManifestItems = bundleList;
        Networking!.SetActive(bundleList.Count == 0);
        if (bundleList.Count == 0)
            OpenMenu();
        else
            ShowAlert(BundleAlertContinue!);
    }

    private void OnProgress(float progress)
    {
        if (_download is { IsRunning: true })
            ProgressBar!.Value = progress;
    }

    private void OnFileSize(long progress, string? maxSize)
    {
        FileProgressText!.Value = ByteSize.SizeSuffix(progress, 1);
        if (Length(maxSize) is > 0 and var length)
            FileMaxText!.Value = ByteSize.SizeSuffix(length, 1);
    }

    // Errors outside of the manifest and the download come from cached bundles. One that can't be read must not stop the player.
    private void OnError(string error)
    {
        if (!_awaitsManifest && _download is not { IsRunning: true })
            return;
        Log.Warning(error);
        _awaitsManifest = false;
        _hasFailed = true;
        BundleUI!.SetActive(false);
        ShowFault(textTitleFault, textFault.Replace(ReasonPlaceholder, error));
    }

    private void ShowFault(string title, string text)
    {
        // Sizes that are still being requested are ignored from now on, as the download is no longer offered.
        _check = null;
        // The key that presses "Try again" also asks to continue, and must find nothing to download.
        _bundleManifestItems = [];
        Networking!.SetActive(false);
        ShowButtons(canContinue: false);
        (TittleInfo!.Value, FileInfo!.Value) = (title, text);
        ShowAlert(BundleAlertTryAgain!);
    }

    private void ShowAlert(Button first)
    {
        BundleAlert!.SetActive(true);
        EventSystem.Current?.Select(first.SceneObject);
    }

    // The third button, which opens the menu without a download, is always there.
    private void ShowButtons(bool canContinue)
    {
        BundleAlertContinue!.SceneObject.SetActive(canContinue);
        BundleAlertTryAgain!.SceneObject.SetActive(!canContinue);
    }

    private void OpenMenu()
    {
        if (_opensMenu)
            return;
        _opensMenu = true;
        Scenes.Load(sceneMain);
    }

    private static List<BundleManifestItem> Items(string manifest)
    {
        try
        {
            return BundleManifestItem.Read(manifest);
        }
        catch (JsonException)
        {
            // The service reads the same text and says what is wrong with it.
            return [];
        }
    }

    private static long Length(string? header) =>
        long.TryParse(header, NumberStyles.None, CultureInfo.InvariantCulture, out var length) ? length : 0;
}
