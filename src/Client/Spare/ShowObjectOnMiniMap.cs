using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Holds the picture that a view brings for the map. It draws nothing itself.</summary>
public sealed class ShowObjectOnMiniMap : Behaviour
{
    public bool miniMapIconCanMove;
    public Sprite? miniMapSprite;
    public Color miniMapOverrideColor = Color.White;
    public Vector2 miniMapIconDimensions = new(40, 40);
    public bool miniMapIconAlwaysOn;
    public int priorityLevel;
    public Transform? followTarget;
    public Image? filledImage;
    public Image? miniMapImage;
    public string[] mappableTags = ["RedTeam"];
    public bool IsVisible;
    public float IconFill;

    public Sprite? Icon => miniMapSprite;
    public Vector3 GetWorldPosition => Transform.Position;
    public Quaternion GetWorldRotation => Transform.Rotation;

    public Color GetOverrideColor() => miniMapOverrideColor;

    public bool GetAlwaysOn() => miniMapIconAlwaysOn;

    public Image? GetMiniMapImage() => miniMapImage;

    public string[] GetMappableTags() => mappableTags;

    public void SetFilledChildAmount(float amount)
    {
        if (filledImage.IsAlive())
            filledImage.FillAmount = amount;
    }

    public void ForceOff() => miniMapImage.OrNothing()?.SceneObject.SetActive(false);
}
