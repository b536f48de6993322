namespace Thornmaw.Lockstep;

/// <summary>How a session gets from tick to tick, given where its inputs come from.</summary>
internal interface ISessionFlow
{
    /// <summary>The time that has passed since the newest tick.</summary>
    long Accumulated { get; }

    /// <summary>Nothing will follow the newest tick.</summary>
    bool Finished { get; }

    void Update(long elapsed);
}
