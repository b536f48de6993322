using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Shows the smoothed frame time in the text on its object.</summary>
public sealed class FPSDisplay : Behaviour
{
    private float deltaTime;

    protected override void OnFrame()
    {
        deltaTime += (Clock.UnscaledFrameTime - deltaTime) * 0.1f;
        if (deltaTime > 0)
            GetComponent<Text>()!.Value = $"{deltaTime * 1000:0.0} ms ({1 / deltaTime:0.} fps)";
    }
}
