using System.Collections;
using Thornmaw.Engine;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>Tabs: each control has a group of objects that are shown while it is the selected one.</summary>
public sealed class SelectableWindowGroup : Behaviour
{
    public SelectableWindowGroupDictionary selectableWindowGroup = new();
    private Selectable? currentState;

    /// <summary>Wired to the controls; a toggle that goes off changes nothing.</summary>
    public void OnSelected(Selectable? selectable)
    {
        if (selectable is Toggle { IsOn: false })
            return;
        ChangeState(selectable);
    }

    public void ChangeState(Selectable? selectable)
    {
        if (selectable == currentState)
            return;
        var (left, entered) = (GroupOf(currentState), GroupOf(selectable));
        currentState = selectable;
        // Objects that belong to both groups stay active, so that they keep their selection and scroll position.
        Show(left?.Except(entered?.ShownWindows ?? []), false);
        Show(entered, true);
        if (entered?.toggle.OrNothing() is { } toggle)
            toggle.IsOn = true;
        TelemetryService.Instance?.WritePlayerEvent("ButtonEvent",
            new Dictionary<string, object?> { ["Button"] = $"Toggle - {selectable.OrNothing()?.Name ?? "deselected"}" });
    }

    private WindowGroup? GroupOf(Selectable? selectable) =>
        selectable is not null && selectableWindowGroup.TryGetValue(selectable, out var group) ? group : null;

    private static void Show(IEnumerable<SceneObject>? objects, bool visible)
    {
        foreach (var shown in objects ?? [])
            if (shown.IsAlive())
                shown.SetActive(visible);
    }

    /// <summary>What belongs to one tab.</summary>
    [Storable]
    public sealed class WindowGroup : IEnumerable<SceneObject>
    {
        /// <summary>Switched on with the group.</summary>
        public Toggle? toggle;

        public List<SceneObject> ShownWindows = [];

        public IEnumerator<SceneObject> GetEnumerator() => ShownWindows.GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    }

    [Storable]
    public sealed class SelectableWindowGroupDictionary() : SerializableDictionary<Selectable, WindowGroup>("Key", "Value", "New Key");
}
