using Thornmaw.Services;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Says which player of the room a card stands for, so that the card's bubble knows whose emotes to show.</summary>
public sealed class UserInfoView : View
{
    public RelayPlayer? Player { get; set; }
}
