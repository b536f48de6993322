using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A hero as menus show it: the body and the movements of its rig, without anything that needs a match.</summary>
public sealed class Figure : Behaviour
{
    /// <summary>Only the cameras of menus see this layer.</summary>
    public const int Layer = 20;

    public SkinDataAsset? Skin { get; private set; }

    public SkinnedMeshRenderer Surface => SceneObject.GetOrAddComponent<SkinnedMeshRenderer>();

    private Animator Animator => SceneObject.GetOrAddComponent<Animator>();

    public void Dress(SkinDataAsset skin)
    {
        if (Skin == skin || skin.GraphicPrefab is not { } rig)
            return;
        Skin = skin;
        SceneObject.Layer = Layer;
        Surface.BodyName = skin.Body != "" ? skin.Body : rig.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true)!.BodyName;
        Animator.Controller = rig.GetComponentInChildren<Animator>(includeInactive: true)!.Controller;
        Animator.UnscaledTime = true;
    }

    /// <summary>Sets off a trigger of the hero's animator: "Flourish", "Win", "Lose" or "Reset".</summary>
    public void Play(string trigger) => Animator.SetTrigger(trigger);

    // An animator forgets its parameters whenever it starts anew.
    protected override void OnFrame() => Animator.SetBool("Stage", true);
}
