using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A picture under a name, for lists in files.</summary>
[Storable]
public sealed class StringToSprite
{
    public string Name = "";
    public Sprite? Sprite;
}
