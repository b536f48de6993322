using System.Runtime.InteropServices;

namespace Thornmaw.Engine;

/// <summary>The machine's battery, where the system tells of one.</summary>
public static class Battery
{
    private const string LinuxSupplies = "/sys/class/power_supply";

    /// <summary>Gives the charge from 0 to 1, or nothing without a battery. Tests put their own here.</summary>
    public static Func<float?> ReadLevel { get; set; } = AskSystem;

    internal static void Reset() => ReadLevel = AskSystem;

    private static float? AskSystem()
    {
        if (OperatingSystem.IsWindows())
            return GetSystemPowerStatus(out var status) != 0 && status.Percent <= 100 ? status.Percent / 100f : null;
        try
        {
            var battery = Directory.Exists(LinuxSupplies) ? Directory.EnumerateDirectories(LinuxSupplies, "BAT*").FirstOrDefault() : null;
            return battery is not null && int.TryParse(File.ReadAllText(Path.Combine(battery, "capacity")), out var percent) ? percent / 100f : null;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    [DllImport("kernel32")]
    private static extern int GetSystemPowerStatus(out PowerStatus status);

    [StructLayout(LayoutKind.Explicit, Size = 12)]
    private struct PowerStatus
    {
        /// <summary>255 when it is not known.</summary>
        [FieldOffset(2)] public byte Percent;
    }
}
