namespace Thornmaw.Engine;

public enum ParameterKind { Float, Int, Bool, Trigger }

/// <summary>A value that steers an animator. Its hash stands for its name in calls that happen every frame.</summary>
public sealed record AnimatorParameter(string Name, ParameterKind Kind)
{
    public int NameHash { get; } = Animator.Hash(Name);
}

/// <summary>Clips, states and the transitions between them, as a file describes them. Many animators share one.</summary>
public sealed class AnimatorController : DataAsset
{
    private static readonly HashSet<string> BeingRead = [];

    internal AnimatorController() { }

    public List<AnimatorParameter> Parameters { get; } = [];

    public Dictionary<string, AnimationClip> Clips { get; } = [];

    internal List<AnimatorLayerPlan> Layers { get; } = [new("Base", "")];

    /// <summary>Parts that lag behind when the body turns, and how much.</summary>
    internal List<(string Part, float Strength)> Loose { get; } = [];

    /// <summary>Parts that a parameter turns sideways, in degrees.</summary>
    internal List<(string Part, int Parameter, float Share)> Steered { get; } = [];

    /// <summary>The controller from "animation/NAME.animator" in the content folder.</summary>
    public static AnimatorController Load(string name) =>
        Resources.Load<AnimatorController>($"animation/{name}")
        ?? throw new FileNotFoundException($"There is no animator '{name}': {Content.PathOf($"animation/{name}.animator")} is missing.");

    /// <summary>Reads the text of an animator file; assets/animation/README.md describes it.</summary>
    public static AnimatorController Parse(string name, string text, string file = "text") =>
        AnimatorReader.Read(name, text, file);

    internal static AnimatorController ReadFile(string path)
    {
        if (!BeingRead.Add(path))
            throw new FormatException("An animator can't use itself.");
        try
        {
            return Parse(Path.GetFileNameWithoutExtension(path), File.ReadAllText(path), Path.GetFileName(path));
        }
        finally
        {
            BeingRead.Remove(path);
        }
    }
}

/// <summary>States that move the same parts: the whole rig, or <paramref name="From"/> and all parts below it.</summary>
internal sealed record AnimatorLayerPlan(string Name, string From)
{
    public List<AnimatorState> States { get; } = [];

    public AnimatorState? Find(int nameHash)
    {
        foreach (var state in States)
            if (state.NameHash == nameHash)
                return state;
        return null;
    }
}

/// <summary>One clip, or several that a parameter blends.</summary>
internal sealed record AnimatorState(string Name)
{
    public int NameHash { get; } = Animator.Hash(Name);
    public List<(AnimationClip Clip, float At)> Clips { get; } = [];

    /// <summary>Hash of the parameter that blends the clips; 0 with a single clip.</summary>
    public int BlendParameter { get; set; }
    public float Speed { get; set; } = 1;
    public List<AnimatorTransition> Transitions { get; } = [];
    public List<StateBehaviour> Behaviours { get; } = [];

    public bool Loops => Clips.Count == 0 || Clips[0].Clip.Loops;
    public float Length => Clips.Count == 0 ? 1 : Clips[0].Clip.Length / MathF.Max(Speed, 0.001f);
}

/// <summary>A transition to another state, taken as soon as all its conditions hold.</summary>
/// <param name="At">The earliest time for it, in lengths of the state that it leaves; null for any time.</param>
internal sealed record AnimatorTransition(AnimatorState Target, float Seconds, float? At, AnimatorCondition[] Conditions);

internal readonly record struct AnimatorCondition(int Parameter, char Relation, float Value);
