using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class PreferencesTests : EngineTest
{
    private readonly string _before = Application.PersistentFolder;
    private readonly string _folder = Directory.CreateTempSubdirectory("thornmaw-player-").FullName;

    public PreferencesTests() => Application.PersistentFolder = _folder;

    private string PreferencesFile => Path.Combine(_folder, "preferences.json");

    public override void Dispose()
    {
        Application.PersistentFolder = _before;
        Directory.Delete(_folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void ValuesOutliveTheProgram()
    {
        Preferences.SetInt("BatterySave", 1);
        Assert.Equal(1f, Preferences.GetFloat("BatterySave"));
        Preferences.SetString("LastJoinedRoomID", "Casual Game \"7\"");
        Preferences.SetFloat("timeRate", 0.1f);
        Preferences.SetInt("gone", 1);
        Preferences.Delete("gone");
        Step();
        Restart();
        Assert.Equal(
            (1, "Casual Game \"7\"", 0.1f, 5, false),
            (Preferences.GetInt("BatterySave"), Preferences.GetString("LastJoinedRoomID"), Preferences.GetFloat("timeRate"),
                Preferences.GetInt("LastJoinedRoomID", 5), Preferences.Has("gone")));

        Preferences.SetInt("BatterySave", 2);
        Application.Quit();
        Restart();
        Assert.Equal(2, Preferences.GetInt("BatterySave"));
        Assert.Equal([PreferencesFile], Directory.GetFiles(_folder));
    }

    [Fact]
    public void ADamagedFileIsKeptAsideAndReplaced()
    {
        File.WriteAllText(PreferencesFile, "{ \"BatterySave\": ");
        Assert.Equal(3, Preferences.GetInt("BatterySave", 3));
        Preferences.SetInt("BatterySave", 4);
        Preferences.Save();
        Restart();
        Assert.Equal(4, Preferences.GetInt("BatterySave"));
        Assert.True(File.Exists(PreferencesFile + ".broken"));
    }

    [Fact]
    public void WhatCouldNotBeWrittenIsWrittenWithTheNextChange()
    {
        Directory.CreateDirectory(PreferencesFile);
        Preferences.SetInt("BatterySave", 5);
        Step();
        Directory.Delete(PreferencesFile);
        Preferences.SetInt("Fog", 1);
        Step();
        Restart();
        Assert.Equal((5, 1), (Preferences.GetInt("BatterySave"), Preferences.GetInt("Fog")));
    }

    [Theory]
    [InlineData("https://example.com/a?b=c d", true)]
    [InlineData("mailto:help@example.com", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("/usr/bin/true", false)]
    [InlineData("launcher://run/1", false)]
    public void OnlyHarmlessLinksOpen(string address, bool opens)
    {
        Application.LinkOpener = uri => Trace.Add(uri.AbsoluteUri);
        Assert.Equal(opens, Application.OpenUrl(address));
        Assert.Equal(opens ? 1 : 0, Trace.Count);
    }

    // The same folder again: whatever was only in memory is lost.
    private void Restart() => Application.PersistentFolder = _folder;
}
