namespace Thornmaw.Simulation;

/// <summary>Any link to an asset by GUID, for code that reads or checks content without knowing its classes.</summary>
public interface IAssetLink
{
    string? Guid { get; }
    Type AssetType { get; }
}
