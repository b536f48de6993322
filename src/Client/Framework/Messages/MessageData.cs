namespace Thornmaw.Client;

/// <summary>Kinds of popups. The template in <c>assets/popups</c> has the same name.</summary>
public enum MessageType
{
    SkinPurchase,
    Error,
    Success,
    SquadInboxAdded,
    AcceptOrCancel,
    ItemPurchase,
    NeedFunds,
    UpdateGame,
    Promotion,
}

/// <summary>What a popup says.</summary>
public class MessageData
{
    public string Title = "";
    public string Body = "";

    /// <summary>Runs when the player closes the popup.</summary>
    public Action? CloseCallback;
}

/// <summary>Tells what went wrong, with up to two buttons.</summary>
public sealed class ErrorMessageData : MessageData
{
    /// <summary>Label of the button that closes the popup; "OK" by default.</summary>
    public string? ButtonText;

    /// <summary>Label of a second button; without a label there is no such button.</summary>
    public string? OtherButtonText;

    /// <summary>Runs in place of <see cref="MessageData.CloseCallback"/> when the player chooses the second button.</summary>
    public Action? OtherCallback;
}

public sealed class SuccessMessageData : MessageData;

/// <summary>Something that the player agrees to by ticking a box, or not.</summary>
public sealed class AcceptOrCancelMessageData : MessageData
{
    /// <summary>Label of the button that opens <see cref="Url"/>.</summary>
    public string ToggleButtonText = "";

    public string Url = "";
    public Action? AcceptCallback;
    public Action? CancelCallback;
}

/// <summary>There is a newer version of the game.</summary>
public sealed class UpdateGameMessageData : MessageData
{
    /// <summary>The page where players get it.</summary>
    public string Url = "";
}
