using System.Numerics;
using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>Somebody who clicks and presses whatever comes to hand, and never waits for an answer.</summary>
public sealed class CarelessPlayerTests : OnlineGame
{
    private const int Rounds = 8;
    private const int InputsInARound = 100;

    private static readonly string[] Currencies = ["GO", "GE", "BT"];
    private static readonly Key[] Keys = [Key.Left, Key.Right, Key.Up, Key.Down, Key.Return, Key.Return, Key.Space, Key.Tab, Key.Escape, Key.Backspace, Key.Q];
    private static readonly GamepadButton[] Buttons = Enum.GetValues<GamepadButton>();
    private static readonly string[] Words = ["Rex", " ", "<b>", "Guest12345", "ü😀", "{0}"];

    /// <summary>The one error that a player may cause: a purchase that the server refuses.</summary>
    private const string Refusal = "OnShopPurchaseError";

    private readonly Queue<string> _lastInputs = [];
    private Random _random = null!;

    public enum Answers
    {
        AtOnce,
        Late,
        NotAtAll,
    }

    [Theory]
    [InlineData(1, Answers.AtOnce, false)]
    [InlineData(2, Answers.AtOnce, true)]
    [InlineData(3, Answers.Late, false)]
    [InlineData(4, Answers.Late, true)]
    [InlineData(5, Answers.NotAtAll, false)]
    [InlineData(6, Answers.NotAtAll, true)]
    public void NothingThrowsNoBalanceGoesWrongAndHomeIsAlwaysInReach(int seed, Answers answers, bool isRich)
    {
        _random = new(seed);
        Application.LinkOpener = static _ => { };
        Server.AddTheNews();
        if (isRich)
        {
            (Server.Content.Start.Currencies["GO"], Server.Content.Start.Currencies["GE"], Server.Content.Start.Currencies["BT"]) = (30_000, 5_000, 45);
            Server.Content.Start.Data["Stats"] = """{"carnotaurus":{"Played":3}}""";
        }
        Start();

        for (var round = 0; round < Rounds; round++)
        {
            for (var input = 0; input < InputsInARound; input++)
            {
                if (input % 25 == 0)
                    UpsetTheServer(answers);
                Fumble();
                AssertNothingIsWrong();
            }
            // Every other time the way home has to be found without the server's help.
            if (round % 2 == 0)
                CalmTheServer();
            FindHome();
            CalmTheServer();
            AssertTheBalancesAreTheServers();
            AssertNothingIsWrong();
        }
    }

    private void Start()
    {
        Server.IsSilent = false;
        Server.Delay = TimeSpan.Zero;
        Quit();
        IsGuided = true;
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
    }

    private void UpsetTheServer(Answers answers)
    {
        Server.Delay = TimeSpan.FromSeconds(answers == Answers.Late ? _random.NextDouble() * 6 : 0);
        Server.IsSilent = answers == Answers.NotAtAll && _random.Next(3) > 0;
    }

    private void CalmTheServer()
    {
        (Server.Delay, Server.IsSilent) = (TimeSpan.Zero, false);
        Step(40);
    }

    private void Fumble()
    {
        var anywhere = new Vector2(_random.NextSingle(), _random.NextSingle()) * Devices.ScreenSize;
        switch (_random.Next(20))
        {
            case < 10 when PickControl() is { } control:
                Note($"click {PathOf(control.Transform)}");
                // Double clicks come before the screen has changed.
                for (var clicks = _random.Next(4) / 3; clicks >= 0 && control.IsAlive(); clicks--)
                    Click(((RectTransform)control.Transform).ScreenRect.Center);
                break;
            case < 11:
                Note($"click {anywhere}");
                Click(anywhere);
                break;
            case < 14:
                Tap(Note(Pick(Keys)));
                break;
            case < 17:
                Tap(Note(Pick(Buttons)));
                break;
            case < 18:
                Devices.Type(Note(Pick(Words)));
                break;
            case < 19:
                Note($"drag to {anywhere}");
                Devices.PressMouse();
                Frames(1);
                Devices.MoveMouse(anywhere);
                Devices.TurnWheel(new(0, _random.Next(-5, 6)));
                Frames(1);
                Devices.ReleaseMouse();
                break;
            default:
                Step(Note(_random.Next(30)));
                break;
        }
        Step(_random.Next(3));
        if (Application.IsQuitting)
            Start();
        else if (LockstepGame.Running && _random.Next(4) == 0)
            FindHome();
    }

    private Selectable? PickControl()
    {
        var controls = Objects.FindAll<Selectable>().ToArray();
        _random.Shuffle(controls);
        return Array.Find(controls, IsOnTop);
    }

    private T Pick<T>(T[] choices) => choices[_random.Next(choices.Length)];

    private T Note<T>(T input)
    {
        _lastInputs.Enqueue($"{input}");
        if (_lastInputs.Count > 10)
            _lastInputs.Dequeue();
        return input;
    }

    private void FindHome()
    {
        try
        {
            GoHome();
        }
        catch (TimeoutException lost)
        {
            Fail(lost.Message);
        }
    }

    private void AssertNothingIsWrong()
    {
        Errors.RemoveAll(static error => error.StartsWith(Refusal, StringComparison.Ordinal));
        if (Errors.Count > 0)
            Fail(Errors[0]);
        if (Array.Exists(Currencies, static currency => Account.BalanceOf(currency) < 0))
            Fail("A balance is below nothing.");
    }

    private void AssertTheBalancesAreTheServers()
    {
        FindHome();
        Step(30);
        var header = Objects.Find<HeaderView>()!;
        var shown = (header.GoldTextCounter.CurrentValue, header.GemsTextCounter.CurrentValue);
        var believed = Array.ConvertAll(Currencies, Account.BalanceOf);
        var booked = Await(PromiseCloudScript.GetUserInventory()).VirtualCurrency;
        if (!believed.SequenceEqual(Currencies.Select(currency => booked[currency])) || shown != (booked["GO"], booked["GE"]))
            Fail($"The header shows {shown}, the game believes {string.Join(", ", believed)}, the server has booked {string.Join(", ", booked)}.");
    }

    private void Fail(string fault)
    {
        Errors.Clear();
        Assert.Fail($"{fault}\nThe last inputs:\n{string.Join('\n', _lastInputs)}");
    }
}
