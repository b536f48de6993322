using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Plays a tutorial mission and shows its texts as a player would read them.</summary>
internal static unsafe class MissionRun
{
    private const int MostMinutes = 30;

    /// <param name="name">The mission, or null for the first one.</param>
    /// <param name="isIdle">The player touches nothing.</param>
    /// <returns>Whether the mission came to its end.</returns>
    public static bool Play(string? name, int seed, bool isIdle)
    {
        var missions = AssetDatabase.Current.All.OfType<CampaignData>().ToList();
        var mission = missions.Find(mission => name == null || mission.Name == name)
            ?? throw new ArgumentException($"There is no mission '{name}', only {string.Join(", ", missions.Select(mission => mission.Name))}.");
        var frame = new Frame(SystemSetup.CreateSystems(), MissionMatch.Create(mission, seed), FP.One / MatchRun.TicksPerSecond);
        frame.Start();

        var player = new MissionPlayer();
        while (frame.Number < MostMinutes * 60 * MatchRun.TicksPerSecond)
        {
            var input = isIdle ? default : player.Act(frame);
            frame.ReleaseEvents();
            frame.Number++;
            frame.SetPlayerInput(0, input);
            frame.Simulate();
            player.Listen(frame);
            if (Tell(frame, mission))
                return true;
        }

        Console.WriteLine($"{MostMinutes} minutes later the mission still waits at step {Step(frame)}.");
        return false;
    }

    private static bool Tell(Frame frame, CampaignData mission)
    {
        var isOver = false;
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            if (raised is EventOnNextUIDescription text)
                Say(frame, DeviceText.ForKeys(mission.UIDescriptions[text.index]).Replace('\n', ' '));
            isOver |= raised is EventCampaignFinished;
        }

        if (isOver)
            Say(frame, frame.Global->GameController.State == GameState.Ended ? "The mission ends with the match." : "The mission is over.");
        return isOver;
    }

    private static int Step(Frame frame)
    {
        var scripts = frame.GetAllCampaignEntities();
        return scripts.Next() ? scripts.Current->curIndex : -1;
    }

    private static void Say(Frame frame, string text) =>
        Console.WriteLine($"{TimeSpan.FromSeconds(frame.Number / MatchRun.TicksPerSecond):mm\\:ss}  {text}");
}
