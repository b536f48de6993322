namespace Thornmaw.Utilities;

/// <summary>An event whose listeners take no arguments.</summary>
public interface IBrakkaActionEvent
{
    void AddListener(Action? callback);
    void RemoveListener(Action? callback);
    void AddOnce(Action? callback);
}
