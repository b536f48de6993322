using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Lets a wire in a screen's file lead to another place of the menu.</summary>
public sealed class MenuLink : View
{
    /// <summary>Where <see cref="OpenStore"/> leads. The store by itself opens on the page that it showed last.</summary>
    public string StorePage = MenuElements.StoreFeatured;

    [Inject] public SetElementVisibleSignal? SetElementVisibleSignal { get; set; }

    /// <param name="element">One of <see cref="MenuElements"/>.</param>
    public void Open(string element) => SetElementVisibleSignal?.Dispatch(element, true);

    public void OpenStore()
    {
        Open(MenuElements.Store);
        Open(StorePage);
    }
}
