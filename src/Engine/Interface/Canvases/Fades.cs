namespace Thornmaw.Engine;

/// <summary>Graphics that are on their way from one look to another. Those at rest cost nothing.</summary>
internal static class Fades
{
    private static readonly List<Graphic> Running = [];

    public static void Start(Graphic graphic)
    {
        if (!Running.Contains(graphic))
            Running.Add(graphic);
    }

    public static void Step(float seconds)
    {
        for (var i = Running.Count - 1; i >= 0; i--)
            if (Running[i].IsDestroyed || !Running[i].StepFade(seconds))
                Running.RemoveAt(i);
    }

    public static void Reset() => Running.Clear();
}
