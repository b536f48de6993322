using System.Runtime.InteropServices;

namespace Thornmaw.Client;

/// <summary>A machine on which an account has been played.</summary>
public sealed record DeviceInfo(string Model, string Name, string Type)
{
    /// <summary>The model is the system and the processor, without versions: an update makes no new device.</summary>
    public static DeviceInfo ThisDevice => new(RuntimeInformation.RuntimeIdentifier, Environment.MachineName, "Desktop");
}
