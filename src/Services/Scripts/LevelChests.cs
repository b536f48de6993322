namespace Thornmaw.Services;

/// <summary>Each level above the first owes its player one chest, until the player has taken it.</summary>
internal sealed class LevelChests(Account self)
{
    private IEnumerable<int> Due => Enumerable.Range(2, Math.Max(0, self.Level - 1)).Where(level => !self.Granted.Contains(MarkOf(level)));

    /// <summary>Lets the client see how many it may ask for.</summary>
    public void Count()
    {
        var count = Due.Count();
        if (self.DataOr("LevelChestsDue", 0) != count)
            self.SetData("LevelChestsDue", count);
    }

    /// <summary>Takes the chest of the lowest level that still owes one; null when none does.</summary>
    public int? TakeNext()
    {
        if (Due.Cast<int?>().FirstOrDefault() is not { } level)
            return null;
        self.Granted.Add(MarkOf(level));
        Count();
        return level;
    }

    private static string MarkOf(int level) => $"level {level}";
}
