using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Version and build of the game, kept in the resource "BundleVersionCodeData".</summary>
public sealed class BundleVersionCode : DataAsset
{
    public string version = "";
    public string code = "";

    /// <summary>Each release counts the code up.</summary>
    public bool AutoIncrement = true;

    /// <summary>As players read it: "v 1.4".</summary>
    public static string GetBundleVersion() => $"v {GetBundleVersionNumberOnly()}";

    public static string GetBundleVersionNumberOnly() =>
        Resources.Load<BundleVersionCode>("BundleVersionCodeData") is { } data ? $"{data.version}.{data.code}" : "0.00";
}

/// <summary>Writes the version of the game into the text of its object.</summary>
public sealed class SetTextToBuildVersion : Behaviour
{
    protected override void OnFirstFrame()
    {
        if (GetComponent<Text>() is { } text)
            text.Value = BundleVersionCode.GetBundleVersion();
    }
}

/// <summary>Despite its name, it keeps the log short: from now on only warnings and worse are written.</summary>
public sealed class SetApplicationFramerate : Behaviour
{
    protected override void OnFirstFrame() => Log.MinimumLevel = LogLevel.Warning;
}
