using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Runs the colour of a mark on the ground through a gradient, once each time that this is enabled.</summary>
public sealed class ProjectorFade : Behaviour
{
    /// <summary>The one on the same object when not set.</summary>
    public Projector? projector;

    public Gradient colorOverLifeTime = Gradient.Parse("0 #FFFFFF, 1 #FFFFFF00");

    /// <summary>Seconds.</summary>
    public float lifeTime = 1;

    private float timer;

    protected override void OnEnabled()
    {
        projector = projector.OrNothing() ?? GetComponent<Projector>();
        timer = 0;
        if (projector == null)
            Enabled = false;
        else
            projector.Color = colorOverLifeTime.Evaluate(0);
    }

    protected override void OnFrame()
    {
        if (!projector.IsAlive() || timer > lifeTime)
        {
            Enabled = false;
            return;
        }
        timer += Clock.SmoothFrameTime;
        projector.Color = colorOverLifeTime.Evaluate(lifeTime > 0 ? float.Min(timer / lifeTime, 1) : 1);
    }
}
