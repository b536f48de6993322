using System.Globalization;

namespace Thornmaw.Client;

/// <summary>Compares versions like "1.0.5".</summary>
public static class Versions
{
    /// <summary>The first component that differs decides. One that is no number ends the comparison, so nobody is locked out by a typo.</summary>
    public static bool IsNewer(string? released, string installed)
    {
        var own = installed.Split('.');
        foreach (var (index, component) in (released ?? "").Split('.').Index())
        {
            if (!int.TryParse(component, CultureInfo.InvariantCulture, out var theirs))
                return false;
            if (index >= own.Length)
                return true;
            if (!int.TryParse(own[index], CultureInfo.InvariantCulture, out var ours))
                return false;
            if (theirs != ours)
                return theirs > ours;
        }
        return false;
    }
}
