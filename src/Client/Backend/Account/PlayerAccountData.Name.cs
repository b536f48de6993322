using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The player's name: a nickname, and five digits from the server that tell it from others.
public sealed partial class PlayerAccountData
{
    /// <summary>Nickname and suffix.</summary>
    public string DisplayName { get; set; } = "";

    public string Nickname { get; set; } = "";
    public string NameIDSuffix { get; set; } = "";

    /// <inheritdoc cref="GetPublicName"/>
    public string PublicName => GetPublicName(DisplayName);

    public static string GetNameIdSuffix(string displayName)
    {
        var end = displayName[Math.Max(0, displayName.Length - NameRules.SuffixLength)..];
        return int.TryParse(end, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) && number >= 1 ? end : "";
    }

    public static string GetNicknamePrefix(string displayName) => displayName[..^GetNameIdSuffix(displayName).Length];

    /// <summary>What other players see: the nickname, or the whole name if the nickname is the default that many share.</summary>
    public static string GetPublicName(string displayName) =>
        GetNicknamePrefix(displayName) is var nickname && nickname == NameRules.GivenName ? displayName : nickname;

    /// <summary>Settled at once; rejects with a <see cref="FormatException"/> whose message is for the player.</summary>
    public Promise PromiseDisplayNameValid(string? name) =>
        NameRules.FaultOf(name) is { } fault ? Promise.Rejected(new FormatException(fault)) : Promise.Resolved();

    public Promise ChangeDisplayName(string? name) => PromiseDisplayNameValid(name)
        .Then(() => name == Nickname ? Promise.Rejected(new FormatException("Cannot change name to the same name!")) : PromiseLoaded)
        .Then(() => PromiseCloudScript.UpdateUserTitleDisplayName(name!).Demphen());

    private void ProcessName()
    {
        if (!string.IsNullOrEmpty(_profile?.DisplayName))
        {
            SetName(_profile.DisplayName);
        }
        else if (Nickname.Length == 0)
        {
            Log.Warning("Nickname not set, setting name to Guest");
            SetName($"{NameRules.GivenName}00000");
        }
        else
        {
            SetName(DisplayName);
        }
    }

    private void OnLocalPlayerNameChange(DisplayNameResult result)
    {
        // Otherwise the next refresh that does not ask for the profile would bring the old name back.
        _profile?.DisplayName = result.DisplayName;
        SetName(result.DisplayName);
    }

    private void SetName(string name)
    {
        (DisplayName, Nickname, NameIDSuffix) = (name, GetNicknamePrefix(name), GetNameIdSuffix(name));
        Announce(OnUserNameChanged);
    }
}
