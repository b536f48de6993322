using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A search for rooms near a rating, which looks further afield the longer it finds none.</summary>
public sealed class RatingSearch
{
    public const float RetrySeconds = 3;

    private const int RelaxStep = 50;
    private const int FailsBeforeRelax = 3;
    private const int MaxRelaxes = 4;

    private int _failCount;
    private int _relaxes;
    private int _bounds = RelaxStep;

    public int Rank { get; set; }

    /// <summary>Asks a lobby for the rooms that fit now.</summary>
    public string Filter => FilterWithin(_bounds);

    /// <summary>Asks for all rooms that could come to fit.</summary>
    public string WidestFilter => FilterWithin(_bounds * MaxRelaxes);

    /// <summary>Counts a search that found nothing, and reports what follows from it.</summary>
    /// <returns>False when it is time to open a room instead.</returns>
    public bool TryAgain(Action<string> report)
    {
        if (++_failCount < FailsBeforeRelax)
        {
            report("No Rooms Found, Waiting to Try Again");
            return true;
        }
        report("Fail Count Reached, Relaxing and Trying Again");
        _failCount = 0;
        _bounds += RelaxStep;
        if (++_relaxes < MaxRelaxes)
            return true;
        report("Max Relaxes Reached, Creating Room");
        return false;
    }

    private string FilterWithin(int bounds) => FormattableString.Invariant($"{RoomKeys.Rating} BETWEEN {Rank - bounds} AND {Rank + bounds}");
}
