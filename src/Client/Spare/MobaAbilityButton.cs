using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The settings of an ability button as older layouts store them. It does nothing: the button handlers do the work.</summary>
public sealed class MobaAbilityButton : Behaviour
{
    public int buttonNum;
    public RectTransform? joystickCenter;
    public bool targetSpecificType;
    public MobaAbilityButton? otherButton;
    public InputTargetType inputType;
    public Sprite? abilityActiveSprite;
    public Sprite? abilityDisabledSprite;
    [ControlName] public string buttonInputName = "";
    public MobaAbilityButtonsManager? manager;
    public Vector2 inputVector;
    public Vector2 initialPressPosition;
    public bool isSkillShot;
    public bool abilityReadyAtPress;
    public int pointerID = -2;
    public bool controllerButtonIsDown;
    public bool characterTypeHighlighted;
    public RectTransform? rectTrans;
    public Selectable? selectable;
}
