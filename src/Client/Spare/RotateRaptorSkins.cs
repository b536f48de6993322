using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets a model in the menu wear several skins in turn. Colours belong to bodies here, so the whole body changes.</summary>
public sealed class RotateRaptorSkins : Behaviour
{
    private const float FirstWaitSeconds = 0.25f;
    private const float TurnSeconds = 2;

    /// <summary>At least one, and all on the same bones.</summary>
    public string[] BodyNames = [];

    protected override void OnEnabled() => Delay(FirstWaitSeconds, () => Wear(0));

    private void Wear(int index)
    {
        GetComponent<SkinnedMeshRenderer>()!.BodyName = BodyNames[index];
        Delay(TurnSeconds, () => Wear((index + 1) % BodyNames.Length));
    }
}
