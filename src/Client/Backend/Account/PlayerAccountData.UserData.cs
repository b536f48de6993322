using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

// The key/value data that the server keeps for the player: level, missions, history.
public sealed partial class PlayerAccountData
{
    /// <summary>Values that the server has not confirmed yet, by key. They are sent again after a lost connection.</summary>
    private readonly Dictionary<string, string> _unsent = [];

    private PlayerUserData _userData = new();

    /// <summary>When per-player data last arrived.</summary>
    public static DateTime globalTime { get; private set; }

    /// <summary>Seconds between daily chests.</summary>
    public int DailyChestDelay => _userData.DailyChestDelay;

    /// <summary>When the last daily chest was opened, in milliseconds since 1970.</summary>
    public double DailyChestTime => _userData.DailyChestTime;

    /// <summary>Seconds between rewarded videos.</summary>
    public int WatchAdDelay => _userData.WatchAdDelay;

    /// <summary>When the last video was watched, in milliseconds since 1970.</summary>
    public double WatchAdLastTimestamp => _userData.WatchAdLastTimestamp;

    /// <summary>Null before the first match.</summary>
    public IReadOnlyList<Match>? MatchHistory => _userData.MatchHistory.History;

    /// <summary>By the skin's catalogue item id.</summary>
    public IReadOnlyDictionary<string, TotalStats> Stats => _userData.Stats;

    /// <summary>The totals of each skin that has been played, the most played first.</summary>
    public IReadOnlyList<TotalStats> TotalGameStats { get; private set; } = [];

    public int GamesPlayed => TotalGameStats.Sum(static totals => totals.Played);
    public string? DevTag => _userData.DevTag;
    public string? LanguageFamily => _userData.LanguageFamily;
    public DateTime EULA_Date => DateOf(_userData.EULA_Date);
    public DateTime Privacy_Date => DateOf(_userData.Privacy_Date);
    public IReadOnlyDictionary<string, MissionProgress> MissionsProgress => _userData.MissionsProgress;
    public PlayerStats Mods => _userData.Mods;
    public int Level => _userData.Level;

    /// <summary>Levels whose chest the player has not had yet.</summary>
    public int LevelChestsDue => _userData.LevelChestsDue;

    public int XP => _userData.XP;
    public int PassLevel => _userData.PassLevel;
    public int StarCount => _userData.StarCount;
    public int WeekId => _userData.WeekId;

    /// <summary>A copy; for a mission that was never begun, a locked one.</summary>
    public MissionProgress GetMissionProgress(string missionId) => MissionsProgress.GetValueOrDefault(missionId)?.Clone() ?? new();

    /// <summary>Copies of the stored progress, by mission id.</summary>
    public Dictionary<string, MissionProgress> GetAllMissionProgress() => MissionsProgress.Keys.ToDictionary(static id => id, GetMissionProgress);

    /// <summary>The progress with changes that are still being sent. New changes must build on it, or they undo those.</summary>
    public Dictionary<string, MissionProgress> GetNewestMissionProgress() =>
        _unsent.TryGetValue(nameof(PlayerUserData.MissionsProgress), out var unsent)
            ? Json.Read<Dictionary<string, MissionProgress>>(unsent)!
            : GetAllMissionProgress();

    public Promise UpdateMissionProgress(string missionId, MissionProgress progress)
    {
        var newest = GetNewestMissionProgress();
        newest[missionId] = progress;
        return UpdateAllMissionProgress(newest);
    }

    /// <summary>The stored progress changes only when the server has taken it.</summary>
    public Promise UpdateAllMissionProgress(Dictionary<string, MissionProgress> progress) =>
        Write(nameof(PlayerUserData.MissionsProgress), Json.Write(progress));

    /// <summary>Writes once more what could not be written while the connection was lost.</summary>
    public void SendAgain()
    {
        foreach (var (key, text) in _unsent.ToArray())
            Write(key, text).CatchAndDone();
    }

    /// <param name="values">What new accounts start with.</param>
    internal static IEnumerable<ContentFault> FaultsOf(string file, string place, Dictionary<string, string> values) =>
        KeyValueRecord.FaultsOf<PlayerUserData>(file, place, values);

    private static DateTime DateOf(string? text) => DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date) ? date : DateTime.MinValue;

    private Promise Write(string key, string text)
    {
        _unsent[key] = text;
        return PromiseCloudScript.UpdateUserData(new() { [key] = text }).Demphen().Then(Forget, failure =>
        {
            if (failure.Code() != ServiceError.ConnectionLost)
                Forget();
            throw failure;
        });

        // A newer value that has been written meanwhile stays.
        void Forget()
        {
            if (_unsent.GetValueOrDefault(key) == text)
                _unsent.Remove(key);
        }
    }

    private void OnGetUserData(string? backendId, Dictionary<string, UserDataRecord>? data)
    {
        globalTime = Clock.UtcNow;
        if (data is null || (!string.IsNullOrEmpty(backendId) && backendId != BackendId))
            return;
        var edited = IsLoadoutEdited ? LoadoutConfig : null;
        _userData = KeyValueRecord.Read(data.Select(static pair => (pair.Key, pair.Value.Value)), _userData);
        _userData.OnAfterDeserialize();
        if (data.ContainsKey(nameof(PlayerUserData.Stats)))
            CollectSkinTotals();
        OnLoadoutRead(edited);
        Announce(ValidateLoadout, OnUserDataChanged);
    }

    private void CollectSkinTotals()
    {
        foreach (var (skinId, totals) in Stats)
            totals.Skin = Looks.Wrapper(skinId) as SkinDataAsset;
        TotalGameStats = [.. Stats.Values.Where(static totals => totals.Skin.IsAlive()).OrderByDescending(static totals => totals.Played)];
    }

    /// <summary>The field names are the keys; the initial values hold for keys that the server does not send.</summary>
    private sealed class PlayerUserData
    {
        public int DailyChestDelay;
        public double DailyChestTime;
        public string? DevTag;
        public string? LanguageFamily;
        public string? EULA_Date;
        public int Level;
        public int LevelChestsDue;
        public LoadoutConfig LoadoutConfig = new();
        public SerilizableMatchHistory MatchHistory = new();
        public Dictionary<string, MissionProgress> MissionsProgress = [];
        public PlayerStats Mods = new();
        public int PassLevel;
        public string? Privacy_Date;
        public int StarCount;
        public Dictionary<string, TotalStats> Stats = [];
        public int WatchAdDelay;
        public double WatchAdLastTimestamp;
        public int XP;
        public int WeekId = 1;

        /// <summary>Replaces what was stored as null.</summary>
        public void OnAfterDeserialize()
        {
            MissionsProgress ??= [];
            MatchHistory ??= new() { History = [] };
            Mods ??= new();
            Stats ??= [];
            LoadoutConfig ??= new();
            LoadoutConfig.ConfigItems ??= [];
            LoadoutConfig.Slots ??= new LoadoutConfig().Slots;
        }
    }
}
