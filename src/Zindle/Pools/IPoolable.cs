namespace Thornmaw.Utilities;

/// <summary>
/// A component of a pooled object. It says whether the object is in use, and takes it into use or gives it back: showing and
/// hiding are its own business.
/// </summary>
public interface IPoolable
{
    bool IsActive { get; }
    void Activate();
    void Deactivate();
}
