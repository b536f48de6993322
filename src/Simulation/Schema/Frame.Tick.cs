using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// One tick: the host stores every seat's input, then calls Simulate.
public sealed unsafe partial class Frame
{
    /// <summary>Prepares the frame that the match starts from. Called once, before the first tick.</summary>
    public void Start()
    {
        foreach (var system in _systems)
            Guard(system.OnInit);
        foreach (var system in _systems)
            if (system.StartEnabled)
                Guard(system.OnEnabled);
    }

    /// <summary>Runs all enabled systems in their order. One that throws only loses the rest of its work in this tick.</summary>
    public void Simulate()
    {
        _destroyed.Clear();
        foreach (var system in _systems)
        {
            if (!Global->Systems.IsSet(system.RuntimeIndex))
                continue;
            try
            {
                system.Update(this);
            }
            catch (Exception exception)
            {
                Report(exception);
            }
        }
        EndTick();
    }

    public Input* GetPlayerInput(int player) =>
        (uint)player < Globals.inputSize
            ? (Input*)&Global->input + player
            : throw new ArgumentOutOfRangeException(nameof(player), player, "A match has seats 0 to 6.");

    /// <summary>Gives every seat the input that the session holds for this tick. What can't be read counts as no input.</summary>
    public void ReadInputs()
    {
        for (var seat = 0; seat < RuntimeConfig.MaxPlayers; seat++)
        {
            var bytes = GetRawInput(seat);
            var input = default(Input);
            if (!bytes.IsEmpty && !Input.TryRead(bytes, out input))
                SimulationLog.Error($"Received invalid input data from player {seat}, could not deserialize.");
            SetPlayerInput(seat, input);
        }
    }

    /// <summary>Stores what a seat does in this tick; buttons that act once remember when they were pressed.</summary>
    public void SetPlayerInput(int player, in Input received)
    {
        var stored = GetPlayerInput(player);
        var last = *stored;
        *stored = received;
        (stored->Ability0, stored->Ability1, stored->Ability2, stored->TapPing) = (last.Ability0, last.Ability1, last.Ability2, last.TapPing);
        stored->Ability0.Update(Number, received.Ability0.IsDown);
        stored->Ability1.Update(Number, received.Ability1.IsDown);
        stored->Ability2.Update(Number, received.Ability2.IsDown);
        stored->TapPing.Update(Number, received.TapPing.IsDown);
    }

    private void Guard(Action<Frame> work)
    {
        try
        {
            work(this);
        }
        catch (Exception exception)
        {
            Report(exception);
        }
    }

    private static void Report(Exception exception)
    {
        SimulationLog.Error("## Simulation Code Threw Exception ##");
        SimulationLog.Exception(exception);
    }
}
