namespace Thornmaw.Engine;

/// <summary>Lets at most one of its toggles be on.</summary>
public sealed class ToggleGroup : InterfaceBehaviour
{
    private readonly List<Toggle> _toggles = [];

    /// <summary>Whether all toggles of the group may be off at once.</summary>
    [Stored] public bool AllowSwitchOff { get; set; }

    public bool AnyOn => Active is not null;

    /// <summary>The toggle that is on.</summary>
    public Toggle? Active => _toggles.Find(static toggle => toggle.IsOn);

    internal void Join(Toggle toggle)
    {
        if (_toggles.Contains(toggle))
            return;
        _toggles.Add(toggle);
        if (toggle.IsOn)
            TurnOthersOff(toggle, tell: true);
    }

    internal void Leave(Toggle toggle) => _toggles.Remove(toggle);

    internal bool IsLastOn(Toggle toggle) => _toggles.TrueForAll(other => other == toggle || !other.IsOn);

    internal void TurnOthersOff(Toggle on, bool tell)
    {
        foreach (var toggle in _toggles.ToArray())
        {
            if (toggle == on || !toggle.IsOn)
                continue;
            if (tell)
                toggle.IsOn = false;
            else
                toggle.SetWithoutNotify(false);
        }
    }
}
