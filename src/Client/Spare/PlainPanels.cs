using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Says that a hero is not owned. All that it shows is laid out in its file.</summary>
public sealed class LockedPanel : Behaviour
{
    public void Setup(HeroDataAsset hero)
    {
    }
}

/// <summary>The parts of a row in a list of rooms.</summary>
public sealed class BrowserGame : Behaviour
{
    public Text? RoomName;
    public Text? PlayerCount;
}

/// <summary>The parts of one seat in a room.</summary>
public sealed class LobbyPlayer : Behaviour
{
    public Simulation.Team Team;
    public CanvasGroup? Group;
    public Text? NameText;
    public Button? JoinButton;
    public Image? LeaderImage;
    public Dropdown? ClassDropdown;
    public Image? ClassIcon;
}

/// <summary>Marks the root of a menu for developers.</summary>
public sealed class DevMenu : Behaviour;
