using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows and hides parts of screens by name, when its button is clicked or when another control says so.</summary>
public sealed class SetElementVisibleButtonHandler : View
{
    public SetElementData[] elements = [];
    private readonly Promise m_whenInjected = new("Signal of a button");
    private Button? button;

    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;

    public void OnClick()
    {
        foreach (var element in elements)
            SetElementVisibleSignal.Dispatch(element.elementName, element.show);
    }

    /// <summary>Wired to other controls.</summary>
    public void ShowElement(string elementName) => Dispatch(elementName, true);

    public void HideElement(string elementName) => Dispatch(elementName, false);

    protected override void OnInjected()
    {
        if (elements.Length > 0)
        {
            this.RequireComponent(ref button);
            button!.OnClick.RemoveListener(OnClick);
            button.OnClick.AddListener(OnClick);
        }
        if (m_whenInjected.IsPending)
            m_whenInjected.Resolve();
    }

    private void Dispatch(string elementName, bool visible) =>
        m_whenInjected.Then(() => SetElementVisibleSignal.Dispatch(elementName, visible)).CatchAndDone();

    /// <summary>A part of a screen, and whether to show or hide it.</summary>
    [Storable]
    public struct SetElementData
    {
        public string elementName;
        public bool show;
    }
}
