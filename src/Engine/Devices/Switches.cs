namespace Thornmaw.Engine;

/// <summary>
/// The state of keys or buttons, frame by frame: whatever happens between two frames counts for the next one, so even a press
/// shorter than a frame is seen going down and up.
/// </summary>
internal sealed class Switches(int count)
{
    [Flags]
    private enum State : byte
    {
        Pressed = 1,
        WasPressed = 2,
        WasReleased = 4,
        Held = 8,
        Down = 16,
        Up = 32,
    }

    private readonly State[] _states = new State[count];

    /// <summary>Whether any is held, or was pressed and released again since the last frame.</summary>
    public bool AnyHeld { get; private set; }

    /// <summary>The lowest index that went down in this frame, or −1.</summary>
    public int FirstDown { get; private set; } = -1;

    public bool IsHeld(int index) => Has(index, State.Held);

    public bool WentDown(int index) => Has(index, State.Down);

    public bool WentUp(int index) => Has(index, State.Up);

    public void Press(int index)
    {
        if ((uint)index >= _states.Length || Has(index, State.Pressed))
            return;
        _states[index] |= State.Pressed | State.WasPressed;
    }

    public void Release(int index)
    {
        if (!Has(index, State.Pressed))
            return;
        _states[index] = _states[index] & ~State.Pressed | State.WasReleased;
    }

    public void ReleaseAll()
    {
        for (var i = 0; i < _states.Length; i++)
            Release(i);
    }

    public void BeginFrame()
    {
        (AnyHeld, FirstDown) = (false, -1);
        for (var i = 0; i < _states.Length; i++)
        {
            var old = _states[i];
            if (old == 0)
                continue;
            var state = old & State.Pressed;
            if (old.HasFlag(State.Pressed))
                state |= State.Held;
            if (old.HasFlag(State.WasPressed))
                state |= State.Down;
            if (old.HasFlag(State.WasReleased))
                state |= State.Up;
            _states[i] = state;
            if ((state & (State.Held | State.Down)) != 0)
                AnyHeld = true;
            if (FirstDown < 0 && state.HasFlag(State.Down))
                FirstDown = i;
        }
    }

    private bool Has(int index, State state) => (uint)index < _states.Length && (_states[index] & state) != 0;
}
