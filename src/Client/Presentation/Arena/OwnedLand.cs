using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Keeps a wall or banner in the colour in which the player sees its team.</summary>
internal sealed class OwnedLand : Behaviour
{
    private Color _shown;

    public Team Team { get; set; }

    protected override void OnFrame()
    {
        var color = SidePaint.OfBuildings(Team);
        if (color == _shown)
            return;
        _shown = color;
        SidePaint.Apply(SceneObject, color);
    }
}
