using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Counts the last seconds before play begins, so that nobody wonders why the hero doesn't move.</summary>
public sealed unsafe class IntroCountdown : Behaviour
{
    private const int FirstCount = 3;
    private const float TimeToRead = 0.9f;

    public Text number = null!;
    public ClipPlayer motion = null!;
    public AudioSource speaker = null!;
    public AudioClip? count;
    public AudioClip? start;

    private int _shown = -1;

    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame)
            return;
        ref readonly var game = ref frame.Global->GameController;
        if (game.State == GameState.Intro)
        {
            var left = (int)MathF.Ceiling((frame.Rules.SetupDelays.GameIntroDuration - game.IntroTimer).AsFloat);
            if (left is > 0 and <= FirstCount && left != _shown)
                Say(left, $"{left}", count);
        }
        else if (game.State == GameState.Running && game.GameTimer.AsFloat < TimeToRead)
        {
            if (_shown != 0)
                Say(0, "Fight!", start);
        }
        else if (game.State != GameState.Setup)
            SceneObject.SetActive(false);
    }

    private void Say(int second, string words, AudioClip? sound)
    {
        (_shown, number.Value) = (second, words);
        motion.Play("Count");
        if (sound != null)
            speaker.PlayOneShot(sound);
    }
}
