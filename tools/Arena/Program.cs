using Thornmaw.Arena;
using Thornmaw.Desktop;

var commands = new Dictionary<string, (string Help, Func<string[], int> Run)>
{
    ["backdrop"] = (BackdropCommand.Help, BackdropCommand.Run),
    ["balance"] = (BalanceCommand.Help, BalanceCommand.Run),
    ["check"] = (CheckCommand.Help, CheckCommand.Run),
    ["export"] = (ExportCommand.Help, ExportCommand.Run),
    ["guest"] = (GuestCommand.Help, GuestCommand.Run),
    ["match"] = (MatchCommand.Help, MatchCommand.Run),
    ["mix"] = (MixCommand.Help, MixCommand.Run),
    ["picture"] = (PictureCommand.Help, PictureCommand.Run),
    ["portraits"] = (PortraitsCommand.Help, PortraitsCommand.Run),
    ["progress"] = (ProgressCommand.Help, ProgressCommand.Run),
    ["soak"] = (SoakCommand.Help, SoakCommand.Run),
    ["sound"] = (SoundCommand.Help, SoundCommand.Run),
    ["speed"] = (SpeedCommand.Help, SpeedCommand.Run),
    ["tour"] = (TourCommand.Help, TourCommand.Run),
};

if (args.Length > 0 && commands.TryGetValue(args[0], out var command))
{
    if (args.Contains("--help") || args.Contains("-h"))
    {
        Console.WriteLine($"arena {args[0]}  {command.Help}");
        return 0;
    }
    try
    {
        return command.Run(args[1..]);
    }
    catch (Exception mistake) when (mistake is ArgumentException or FormatException or IOException or InvalidDataException or StartException)
    {
        Console.Error.WriteLine(mistake.Message);
        return 2;
    }
}

Console.Error.WriteLine("Usage: arena COMMAND");
foreach (var (name, (help, _)) in commands)
    Console.Error.WriteLine($"  {name,-9} {help}");
return 2;
