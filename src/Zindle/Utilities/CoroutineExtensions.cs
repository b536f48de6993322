using System.Collections;
using Thornmaw.Engine;

namespace ZindleTools.Utilities;

/// <summary>
/// Starts and stops a routine whose handle lives in a field of the caller. Each call returns the script, so that calls
/// chain; on a destroyed script none does anything.
/// </summary>
public static class CoroutineExtensions
{
    /// <summary>Starts nothing, and leaves the handle alone, while the script is disabled or its object inactive.</summary>
    public static Behaviour? StartCoroutine(this Behaviour? script, IEnumerator routine, ref Routine? handle)
    {
        if (!script.IsAlive())
            return null;
        if (script.Enabled && script.SceneObject.ActiveInHierarchy)
            script.StartRoutine(routine, out handle);
        return script;
    }

    public static Behaviour? TryStopCoroutine(this Behaviour? script, ref Routine? handle)
    {
        if (!script.IsAlive())
            return null;
        script.StopRoutine(handle);
        handle = null;
        return script;
    }

    public static Behaviour? RestartCoroutine(this Behaviour? script, IEnumerator routine, ref Routine? handle) =>
        script.TryStopCoroutine(ref handle).StartCoroutine(routine, ref handle);
}
