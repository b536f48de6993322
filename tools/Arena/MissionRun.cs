using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using static Thornmaw.Simulation.Campaign.CampaignDirectories;

namespace Thornmaw.Arena;

/// <summary>Plays a tutorial mission and shows its texts as a player would read them.</summary>
internal static unsafe class MissionRun
{
    private const int MostMinutes = 30;

    /// <summary>A text is checked only after this time, since nobody reads one that is replaced at once.</summary>
    private const int TicksToNotice = MatchRun.TicksPerSecond / 2;

    /// <param name="name">The mission, or null for the first one.</param>
    /// <returns>Whether the mission came to its end, and no text spoke of what was gone.</returns>
    public static bool Play(string? name, int seed, MissionManner manner)
    {
        var missions = AssetDatabase.Current.All.OfType<CampaignData>().ToList();
        var mission = missions.Find(mission => name == null || mission.Name == name)
            ?? throw new ArgumentException($"There is no mission '{name}', only {string.Join(", ", missions.Select(mission => mission.Name))}.");
        var frame = new Frame(SystemSetup.CreateSystems(), MissionMatch.Create(mission, seed), FP.One / MatchRun.TicksPerSecond);
        frame.Start();

        var player = new MissionPlayer(manner);
        int? spoke = null;
        var faults = 0;
        while (frame.Number < MostMinutes * 60 * MatchRun.TicksPerSecond)
        {
            var input = player.Act(frame);
            frame.ReleaseEvents();
            frame.Number++;
            frame.SetPlayerInput(0, input);
            frame.Simulate();
            player.Listen(frame);
            if (Tell(frame, mission, ref spoke))
                return faults == 0;
            if (frame.Number == spoke + TicksToNotice && SpeaksOfNothing(frame, mission))
                faults++;
        }

        Console.WriteLine($"{MostMinutes} minutes later the mission still waits at step {Step(frame)}.");
        return false;
    }

    /// <summary>Whether the text asks the player to defeat something that is already gone.</summary>
    private static bool SpeaksOfNothing(Frame frame, CampaignData mission)
    {
        var scripts = frame.GetAllCampaignEntities();
        if (!scripts.Next())
            return false;
        var actions = mission.allQualifiers[scripts.Current->curIndex - 1].actions;
        if (!actions.Exists(static action => action.type == ActionType.SetKillTarget))
            return false;
        var target = frame.GetCharacter(scripts.Current->CampaignStatus.targetCharacter);
        if (target != null && !target->CharacterStatus.IsDead)
            return false;
        Say(frame, "FAULT: what this text speaks of is gone.");
        return true;
    }

    private static bool Tell(Frame frame, CampaignData mission, ref int? spoke)
    {
        var isOver = false;
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            isOver |= raised is EventCampaignFinished;
            if (raised is not EventOnNextUIDescription text)
                continue;
            spoke = frame.Number;
            Say(frame, DeviceText.ForKeys(mission.UIDescriptions[text.index]).Replace('\n', ' '));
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
