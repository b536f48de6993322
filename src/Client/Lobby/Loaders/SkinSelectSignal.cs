using Vexil.extensions.signal;

namespace Thornmaw.Client;

/// <summary>Puts a skin on the stage of the menu.</summary>
public sealed class SkinSelectSignal : Signal<SkinDataAsset?>;
