using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Puts the skin that screens select onto the stage.</summary>
public sealed class MenuCharacterVisualizerMediator : Mediator
{
    [Inject] public MenuCharacterVisualizer View { get; set; } = null!;
    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;

    // The stage keeps its layout whatever PositionCharacterSignal says, so nothing listens to that.
    protected override void OnRegister() => Listen(SkinSelectSignal, View.ShowCharacter, Until.Destroyed);
}
