using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Lets a wire in a screen's file lead to another place of the menu.</summary>
public sealed class MenuLink : View
{
    [Inject] public SetElementVisibleSignal? SetElementVisibleSignal { get; set; }

    /// <param name="element">One of <see cref="MenuElements"/>.</param>
    public void Open(string element) => SetElementVisibleSignal?.Dispatch(element, true);
}
