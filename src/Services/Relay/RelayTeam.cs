namespace Thornmaw.Services;

/// <summary>A player's side in a relay room. The simulation numbers its teams the other way round.</summary>
public enum RelayTeam
{
    None = 0,
    Red = 1,
    Blue = 2,
}
