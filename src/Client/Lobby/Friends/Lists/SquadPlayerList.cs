using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The members of the player's squad, the leader first, each with their figures.</summary>
public sealed class SquadPlayerList : AbstractPlayerList
{
    private readonly Dictionary<string, PlayerProfile> profileCache = [];

    [Inject] public ISquadService SquadService { get; set; } = null!;

    public override Promise<List<PlayerProfile>?> GetPlayerProfiles()
    {
        List<string> memberIds = [.. SquadService.CurrentSquadMembers ?? []];
        var missing = memberIds.FindAll(id => !profileCache.ContainsKey(id));
        var fetched = missing.Count == 0 ? Promise<List<PlayerProfile>?>.Resolved(null) : PromiseCloudScript.GetPlayerProfiles(missing);
        return fetched.Then<List<PlayerProfile>?>(profiles =>
        {
            foreach (var profile in profiles ?? [])
                profileCache[profile.PlayerId] = profile;
            return memberIds.ConvertAll(id => profileCache.GetValueOrDefault(id) ?? throw new KeyNotFoundException($"Player ID :{id} not found in Profiles"));
        });
    }

    public override Promise<IReadOnlyList<BrakkaPlayerUIContract>> GetContracts(List<PlayerProfile>? profiles) =>
        Promise<BrakkaPlayerUIContract>.All((profiles ?? []).Select(profile => PromiseCloudScript.GetUserInfo(profile.PlayerId).Then(info =>
        {
            var member = ContractOf(profile);
            (member.UserInfo, member.isInvitable) = (info, false);
            member.squadReference = RealtimeDatabaseService.GetSquadReference(SquadService.SquadID);
            return member;
        })));

    protected override void OnDisabled()
    {
        base.OnDisabled();
        profileCache.Clear();
    }
}
