using System.Reflection;
using System.Security.Cryptography;
using System.Text;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Services;

/// <summary>
/// A hash of all that affects a match and that servers don't send: the simulation's source code, the list of assets, and the
/// values that no catalogue holds. Machines with equal fingerprints compute equal matches, on every system.
/// </summary>
public static class ContentFingerprint
{
    private static readonly Lazy<string> Own = new(() => Of(ServerContent.ReadMatchFiles()));

    /// <summary>Of this installation: 32 hexadecimal digits.</summary>
    public static string Current => Own.Value;

    public static string Of(IReadOnlyCollection<ContentFile> files)
    {
        var texts = files.ToDictionary(file => file.Name, file => file.Text);
        var assets = ContentLoader.Load(files).All
            .Select(asset => $"{asset.Guid} {asset.GetType().Name} {OwnValues(asset, texts)}");
        var everything = string.Join('\0', SourceHashes().Concat(assets)).ReplaceLineEndings("\n");
        return Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(everything)), 0, 16);
    }

    /// <summary>Of an asset in a catalogue, the fields without a key there, as far as they are set: a host may still add a level.</summary>
    private static string? OwnValues(AssetObject asset, Dictionary<string, string> texts)
    {
        Func<AssetField, bool>? isSent = asset switch
        {
            AbilityData => AssetSerializers.Abilities.Covers,
            CampData => AssetSerializers.Camps.Covers,
            CharacterData => AssetSerializers.Characters.Covers,
            KillstreakData => AssetSerializers.Killstreaks.Covers,
            _ => null,
        };
        if (isSent is null)
            return texts.GetValueOrDefault(asset.Guid);
        var own = from field in AssetFields.Walk(asset)
                  where !isSent(field)
                  let value = $"{(field.Value is IAssetLink link ? link.Guid : field.Value)}"
                  where value is not ("" or "0" or "False")
                  select $"{field.Path} {value}";
        return string.Join('\n', own.Order(StringComparer.Ordinal));
    }

    /// <summary>The build writes these hashes into each assembly.</summary>
    private static IEnumerable<string?> SourceHashes() => new[] { typeof(Frame), typeof(AssetObject) }
        .Select(static part => part.Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().Single(static note => note.Key == "SourceFingerprint").Value);
}
