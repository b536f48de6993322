using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Counts down above a camp until it is inhabited again.</summary>
public sealed class CampUIBar : Behaviour
{
    public void UpdateTimer(int seconds) { }
}

/// <summary>Counts down above a health pot's place until it is back.</summary>
public sealed class HealthPotUIBar : Behaviour
{
    public void UpdateTimer(int seconds) { }
}
