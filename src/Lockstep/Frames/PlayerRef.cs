namespace Thornmaw.Lockstep;

/// <summary>A player's seat in the match, or none. It converts from and to the seat's number, which is -1 for none.</summary>
public readonly struct PlayerRef : IEquatable<PlayerRef>
{
    // Seat + 1, so that zeroed memory names nobody.
    private readonly int _index;

    private PlayerRef(int index) => _index = index;

    public static PlayerRef None => default;

    public bool IsValid => _index > 0;

    public static implicit operator PlayerRef(int seat) => new(seat < 0 ? 0 : seat + 1);
    public static implicit operator int(PlayerRef player) => player._index - 1;

    public static bool operator ==(PlayerRef a, PlayerRef b) => a._index == b._index;
    public static bool operator !=(PlayerRef a, PlayerRef b) => a._index != b._index;
    public bool Equals(PlayerRef other) => _index == other._index;
    public override bool Equals(object? other) => other is PlayerRef player && Equals(player);
    public override int GetHashCode() => _index;
    public override string ToString() => IsValid ? $"seat {_index - 1}" : "no seat";
}
