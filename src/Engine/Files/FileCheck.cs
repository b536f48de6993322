namespace Thornmaw.Engine;

/// <summary>Reads every scene, template, asset and picture of the content folder, to find faults before a player does.</summary>
public static class FileCheck
{
    /// <summary>How many files there are, and what is wrong with them; each fault names its file.</summary>
    public static (int Files, IReadOnlyList<string> Faults) Run()
    {
        var files = Directory.EnumerateFiles(Content.Folder, "*", SearchOption.AllDirectories)
            .Where(static file => Resources.CanRead(file) || file == Content.PathOf(InputActions.FileName)).Order(StringComparer.Ordinal).ToArray();
        try
        {
            if (File.Exists(Content.PathOf(Theme.FileName)))
                Theme.Load(Content.PathOf(Theme.FileName));
        }
        catch (Exception exception) when (exception is FormatException or KeyNotFoundException)
        {
            // Without the theme every screen would be faulty, so only the theme's own fault is reported.
            return (files.Length, [exception.Message.Replace(Content.Folder + Path.DirectorySeparatorChar, "")]);
        }
        var faults = new List<string>();
        foreach (var file in files)
        {
            var name = Path.GetRelativePath(Content.Folder, file).Replace('\\', '/');
            try
            {
                if (name == Theme.FileName)
                    continue;
                if (name == InputActions.FileName)
                {
                    Devices.Actions.Read(file);
                    faults.AddRange(SharedControls(name));
                }
                else if (name.StartsWith("scenes/", StringComparison.Ordinal))
                    ObjectReader.ReadScene(file);
                else
                    faults.AddRange(Resources.LoadFile<EngineObject>(file) switch
                    {
                        AnimatorController animator => UnheardCalls(name, animator),
                        Body => IdleColours(name, BodyReader.Read(File.ReadAllText(file), name)),
                        AudioClip when file.EndsWith(".song", StringComparison.Ordinal) =>
                            SongFile.LongTracks(name, File.ReadAllText(file)),
                        _ => [],
                    });
            }
            catch (ContentException exception)
            {
                faults.AddRange(exception.Faults);
            }
            catch (Exception exception)
            {
                faults.Add($"{name}: {exception.Message}");
            }
        }
        // Files that contain a faulty template or body repeat its faults; each is reported only once, for the file that it is in.
        return (files.Length, [.. faults.Distinct().Where(fault => !faults.Exists(other => other != fault && IsAbout(other, fault)))]);
    }

    /// <summary>Whether <paramref name="own"/> is a file's own fault, which <paramref name="repeated"/> only passes on.</summary>
    private static bool IsAbout(string own, string repeated)
    {
        var end = own.IndexOf(": ", StringComparison.Ordinal);
        return end > 0 && own.AsSpan(end + 2).StartsWith(Path.GetFileName(own.AsSpan(0, end)), StringComparison.Ordinal)
            && repeated.Contains(own[(end + 2)..], StringComparison.Ordinal);
    }

    /// <summary>Calls in animations that no component class answers. The game itself ignores such calls.</summary>
    private static IEnumerable<string> UnheardCalls(string name, AnimatorController animator)
    {
        var calls = animator.Clips.Values.SelectMany(static clip => clip.Calls).Select(static call => (call.Line, Method: (string?)call.Method));
        var states = animator.Layers.SelectMany(static layer => layer.States)
            .SelectMany(state => state.Behaviours.Select(behaviour => (Line: $"{name}: state {state.Name}", Method: behaviour.CalledMethod)));
        return calls.Concat(states).Where(static call => call.Method is { } method && !Messages.CanBeHeard(method))
            .Select(static call => $"{call.Line}: no component has a method '{call.Method}'.");
    }

    /// <summary>Controls that several actions of a group share. Actions of different groups may take turns with one.</summary>
    private static IEnumerable<string> SharedControls(string name) =>
        from action in Devices.Actions.All
        from control in action.Positive.Union(action.Negative)
        group action.Name by (action.Group, Control: control) into sharers
        where sharers.Count() > 1
        select $"{name}: {string.Join(" and ", sharers)} share {sharers.Key.Control}.";

    /// <summary>Colours that were meant to repaint another body, which has none of that name: no solid wears them.</summary>
    private static IEnumerable<string> IdleColours(string name, BodyPlan plan) =>
        from swatch in plan.Swatches.Index().Skip(plan.UsedSwatches)
        where plan.UsedSwatches > 0 && !plan.Forms.Exists(form => form.Swatch == swatch.Index)
        select $"{name}: the body that it uses has no colour '{swatch.Item.Name}' to repaint.";
}
