using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Thornmaw.Desktop;

/// <summary>
/// Keeps the screen from going dark while somebody plays with a gamepad. Windows takes a flag; elsewhere a small program
/// of the system holds the screen awake and ends with the game, also when that crashes.
/// </summary>
internal sealed partial class ScreenWake : IDisposable
{
    private const uint Continuous = 0x80000000;
    private const uint DisplayRequired = 0x2;
    private Process? _holder;
    private bool _isOn;

    public void KeepOn(bool on)
    {
        if (_isOn == on)
            return;
        _isOn = on;
        if (OperatingSystem.IsWindows())
        {
            _ = SetThreadExecutionState(on ? Continuous | DisplayRequired : Continuous);
            return;
        }
        if (on)
            _holder = Hold();
        else
            Release();
    }

    public void Dispose() => KeepOn(false);

    private static Process? Hold()
    {
        // "cat" ends as soon as our end of its input is closed.
        var start = OperatingSystem.IsMacOS()
            ? new ProcessStartInfo("caffeinate", ["-d", "-w", Environment.ProcessId.ToString()])
            : new ProcessStartInfo("systemd-inhibit", ["--what=idle", "--who=Thornmaw", "--why=A match is being played", "cat"]);
        (start.RedirectStandardInput, start.RedirectStandardOutput, start.RedirectStandardError) = (true, true, true);
        try
        {
            return Process.Start(start);
        }
        catch (Win32Exception)
        {
            // A system without that program: the screen follows its own settings.
            return null;
        }
    }

    private void Release()
    {
        if (_holder is null)
            return;
        _holder.StandardInput.Close();
        if (OperatingSystem.IsMacOS() && !_holder.HasExited)
            _holder.Kill();
        _holder.Dispose();
        _holder = null;
    }

    [LibraryImport("kernel32.dll")]
    private static partial uint SetThreadExecutionState(uint flags);
}
