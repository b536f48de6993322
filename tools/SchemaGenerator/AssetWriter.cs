using Microsoft.CodeAnalysis;
using static Thornmaw.SchemaGenerator.Symbols;

namespace Thornmaw.SchemaGenerator;

/// <summary>Writes the two ways to refer to an asset: by number in the frame, by GUID in assets and the start configuration.</summary>
internal static class AssetWriter
{
    public static string WriteRef(GeneratorAttributeSyntaxContext marked)
    {
        var asset = marked.TargetSymbol.Name;
        return Header + $$"""
            namespace Thornmaw.Simulation;

            /// <summary>Names one <see cref="{{asset}}"/> by its number, so that the frame stays plain data.</summary>
            public struct AssetRef{{asset}} : System.IEquatable<AssetRef{{asset}}>
            {
                public int _id;

                public AssetRef{{asset}}(int id) => _id = id;

                public {{asset}}? Asset
                {
                    readonly get => Thornmaw.Lockstep.AssetDatabase.Current.Get<{{asset}}>(_id);
                    set => _id = value?.Id ?? 0;
                }

                public static implicit operator AssetRef{{asset}}({{asset}}? asset) => new(asset?.Id ?? 0);
                public static bool operator ==(AssetRef{{asset}} a, AssetRef{{asset}} b) => a._id == b._id;
                public static bool operator !=(AssetRef{{asset}} a, AssetRef{{asset}} b) => a._id != b._id;
                public readonly bool Equals(AssetRef{{asset}} other) => _id == other._id;
                public override readonly bool Equals(object? other) => other is AssetRef{{asset}} reference && Equals(reference);
                public override readonly int GetHashCode() => _id;
                public override readonly string ToString() => "{{asset}} " + _id;
            }

            """;
    }

    public static string WriteLink(GeneratorAttributeSyntaxContext marked)
    {
        var asset = marked.TargetSymbol.Name;
        return Header + $$"""
            namespace Thornmaw.Simulation;

            /// <summary>Names one <see cref="{{asset}}"/> by its GUID, for assets and the start configuration.</summary>
            public struct {{asset}}Link : IAssetLink
            {
                public string? Guid;

                public {{asset}}Link(string? guid) => Guid = guid;

                public readonly {{asset}}? Instance => Thornmaw.Lockstep.AssetDatabase.Current.Find<{{asset}}>(Guid);

                readonly string? IAssetLink.Guid => Guid;
                readonly System.Type IAssetLink.AssetType => typeof({{asset}});

                public static implicit operator {{asset}}?({{asset}}Link link) => link.Instance;
                public static implicit operator {{asset}}Link({{asset}}? asset) => new(asset?.Guid);
                public override readonly string ToString() => "{{asset}} " + Guid;
            }

            """;
    }
}
