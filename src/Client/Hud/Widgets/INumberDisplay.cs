namespace Thornmaw;

/// <summary>Shows a whole number in its own way.</summary>
public interface INumberDisplay
{
    void DisplayNumber(int number);
}
