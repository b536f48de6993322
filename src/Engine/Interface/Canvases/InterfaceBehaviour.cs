namespace Thornmaw.Engine;

/// <summary>A component of the interface. Its object gets a rectangle if it has none.</summary>
public abstract class InterfaceBehaviour : Behaviour
{
    public RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>The nearest canvas around the object.</summary>
    public Canvas? Canvas => Canvas.Around(Transform);
}
