namespace Thornmaw.Simulation;

/// <summary>A button by the ticks at which it was last released, pressed and read.</summary>
public struct Button
{
    public int _frameUp;
    public int _frameDown;
    public int _frameCurrent;

    public readonly bool IsDown => _frameDown > _frameUp;
    public readonly bool WasPressed => _frameDown == _frameCurrent && _frameDown > 0;

    public static implicit operator Button(bool down) =>
        down ? new() { _frameDown = 1, _frameCurrent = 1 } : new() { _frameUp = 1, _frameCurrent = 1 };

    public static implicit operator bool(Button button) => button.IsDown;

    /// <summary>Takes the state of a new tick, so that a held button counts as pressed only once.</summary>
    public void Update(int tick, bool down)
    {
        _frameCurrent = tick;
        if (down && (_frameUp > _frameDown || (_frameUp == 0 && _frameDown == 0)))
            _frameDown = tick;
        else if (!down && _frameDown > _frameUp)
            _frameUp = tick;
    }
}
