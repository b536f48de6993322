namespace Thornmaw.Engine;

/// <summary>The ordinary input module: mouse, fingers, keys and gamepads.</summary>
public class StandaloneInputModule : PointerInputModule;
