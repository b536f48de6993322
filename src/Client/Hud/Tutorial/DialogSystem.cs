using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One line of a dialog.</summary>
[Storable]
public sealed class DialogData
{
    /// <summary>The game speaks one language, so the key is the line itself.</summary>
    public string localizedId = "";

    public string tutorialSubstepId = "";

    /// <summary>Raised when the dialog moves on from this line.</summary>
    [Stored] public EngineEvent OnCompleteDialog { get; } = new();
}

/// <summary>Steps through the lines of a dialog, and tells the server how far newcomers get.</summary>
public sealed class DialogSystem : Behaviour
{
    private const float InitDelaySeconds = 0.1f;

    public string tutorialStepId = "";
    public RectTransform dialog = null!;
    public DeviceText textDialogs = null!;
    public bool initDialogOnEnable = true;
    public bool resetDialogOnDisable;
    public List<DialogData> dialogs = [];

    private int currentDialog = -1;

    [Stored] public EngineEvent onInitDialogs { get; } = new();
    [Stored] public EngineEvent onCompleteDialogs { get; } = new();

    public void Next()
    {
        dialogs.ElementAtOrDefault(currentDialog)?.OnCompleteDialog.Invoke();
        if (++currentDialog >= dialogs.Count)
        {
            onCompleteDialogs.Invoke();
            return;
        }

        var line = dialogs[currentDialog];
        textDialogs.Source = line.localizedId;
        Log.Information($"tutorialStepId: {tutorialStepId} - tutorialSubstepId: {line.tutorialSubstepId}");
        DialogEvent.Report(tutorialStepId, line.tutorialSubstepId);
    }

    public void InitDialogOnEnable(bool value) => initDialogOnEnable = value;

    public void ChangeTopLeftToPos(RectTransform pos) =>
        (dialog.AnchorMin, dialog.AnchorMax, dialog.AnchoredPosition) = (new(0, 1), new(0, 1), pos.AnchoredPosition);

    protected override void OnEnabled()
    {
        if (!initDialogOnEnable)
            return;
        Next();
        if (IsActiveAndEnabled)
            Delay(InitDelaySeconds, onInitDialogs.Invoke);
    }

    protected override void OnDisabled()
    {
        if (resetDialogOnDisable)
            currentDialog = -1;
    }
}

/// <summary>Reports a step of a tutorial once, when this object first appears.</summary>
public sealed class DialogEvent : Behaviour
{
    public string tutorialStepId = "";
    public string tutorialSubstepId = "";

    private bool called;

    public void CallEvent()
    {
        if (called)
            return;
        called = true;
        Log.Information($"tutorialStepId: {tutorialStepId}  tutorialSubstepId: {tutorialSubstepId}");
        Report(tutorialStepId, tutorialSubstepId);
    }

    internal static void Report(string step, string substep) => TelemetryService.Instance?.WritePlayerEvent("tutorial", new Dictionary<string, object?>
    {
        ["tutorialStepId"] = step,
        ["tutorialSubstepId"] = substep,
        ["totalsSeconds"] = (Clock.UtcNow - PlayerAccountData.globalTime).TotalSeconds,
        ["FramesPerSecond"] = FPSNumberDisplay.fps,
    });

    protected override void OnEnabled() => CallEvent();
}
