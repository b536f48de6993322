using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Lets the body of a shell come down from the sky. The match knows only the time that is left until it lands.
/// </summary>
public sealed unsafe class FallingShell : Behaviour
{
    /// <summary>Metres a second.</summary>
    public float Speed = 26;

    private EntityPrefabRoot? _root;

    protected override void OnCreated() => _root = SceneObject.GetComponentInParent<EntityPrefabRoot>();

    // Placed at once, or its smoke would draw a line from where the pooled object was last.
    protected override void OnEnabled() => OnLateFrame();

    protected override void OnLateFrame()
    {
        var shell = LockstepGame.Frame is { } frame && _root.IsAlive() ? frame.GetAbility(_root.EntityRef) : null;
        if (shell == null)
            return;
        // A shell that has burst is hidden below the ground.
        var left = shell->AbilityResources.Timer.AsFloat;
        Transform.LocalPosition = new(0, left > 0 ? left * Speed : -5, 0);
    }
}
