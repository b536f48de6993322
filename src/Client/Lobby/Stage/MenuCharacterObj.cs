using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The one model that the stage keeps for all skins of a hero.</summary>
public sealed class MenuCharacterObj : Behaviour
{
    /// <summary>The skin base that this model stands for.</summary>
    public string ID = "";

    /// <summary>What is shown and hidden for the model.</summary>
    public SceneObject Parent => SceneObject;

    public Figure Figure => SceneObject.GetOrAddComponent<Figure>();
}
