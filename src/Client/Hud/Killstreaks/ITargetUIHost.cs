using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers targets to choose from.</summary>
public interface ITargetUIHost
{
    string UITitle { get; }
    IEnumerable<ITargetButtonUIHost> Targets { get; }

    void OnClick(ITargetButtonUIHost target);

    /// <summary>Opens the picker with these targets, if it is free.</summary>
    void Host();

    void UnHost();
}

/// <summary>One target that can be chosen.</summary>
public interface ITargetButtonUIHost
{
    ITargetUIHost Host { get; }
    string Tooltip { get; }
    Sprite? PortraitSprite { get; }
    Sprite? DisabledSprite { get; }

    /// <summary>The button must be drawn again in the next frame, as during a countdown.</summary>
    bool UpdateNextFrame { get; }

    bool IsInteractible { get; }
    bool IsSelected { get; }
    bool HasCounter { get; }
    double Counter { get; }

    void OnClick();
}

/// <summary>The picker that shows the targets of one host at a time.</summary>
public interface ITargetUIHoster
{
    event Action<bool>? OnActiveChanged;

    ITargetUIHost? Host { get; set; }

    void OpenUI();
    void CloseUI();
    void Refresh();
}

/// <summary>Keeps track of the screen's only picker.</summary>
public static class ITargetUIHosterExtensions
{
    private static ITargetUIHoster? current;

    static ITargetUIHosterExtensions() => GameLoop.WasReset += () => current = null;

    public static bool TryActivateHoster(this ITargetUIHoster? hoster)
    {
        if (hoster == null || current != null)
            return false;
        current = hoster;
        return true;
    }

    public static bool DeactivateHoster(this ITargetUIHoster? hoster)
    {
        if (hoster == null || hoster != current)
            return false;
        current = null;
        return true;
    }

    public static ITargetUIHoster? GetHoster(this ITargetUIHost host) => current;
}
