using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.mediation;

namespace Thornmaw.UI;

/// <summary>The line that tells the player what to go for next.</summary>
public sealed class ObjectiveMessageView : View
{
    /// <summary>In the order in which they are pursued.</summary>
    public CharacterSubType[] ObjectivePriority = [];

    /// <summary>The message for each of these objectives.</summary>
    public string[] ObjectiveMessage = [];

    /// <summary>The icon of each of these objectives.</summary>
    public Sprite[] ObjectiveIcon = [];

    public MiniMapCameraTap miniMapCamTap = null!;
    public Text objectiveText = null!;
    public Image? objectiveImage;

    /// <summary>Its object is active only while there is something to say.</summary>
    public ClipPlayer MessageAnimator = null!;

    public string ShowObjectiveClip = "";
    public string ObjectiveCompleteClip = "";
    public AudioSource? ObjectiveAudio;
    public AudioClip? ShowObjectiveAC;
    public AudioClip? CompleteObjectiveAC;

    /// <param name="index">Of the objective; −1 for none.</param>
    /// <param name="followsSuccess">The objective before it has just been reached.</param>
    public void Present(int index, bool followsSuccess)
    {
        objectiveText.Value = ObjectiveMessage.ElementAtOrDefault(index) ?? "";
        MessageAnimator.SceneObject.SetActive(objectiveText.Value != "");
        if (objectiveText.Value == "")
            return;
        if (objectiveImage != null)
            objectiveImage.Sprite = ObjectiveIcon.ElementAtOrDefault(index);
        MessageAnimator.Play(followsSuccess ? ObjectiveCompleteClip : ShowObjectiveClip);
        if ((followsSuccess ? CompleteObjectiveAC : ShowObjectiveAC) is { } sound)
            ObjectiveAudio?.PlayOneShot(sound);
    }
}
