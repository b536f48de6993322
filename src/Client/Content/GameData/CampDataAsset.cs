using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A camp, with the colour of its treasure.</summary>
public sealed class CampDataAsset : CatalogAsset<CampData>
{
    public Color CampColor = Color.White;

    protected override IJsonSerializer<CampData> Serializer => AssetSerializers.Camps;
}
