using Thornmaw.Desktop;

try
{
    using var window = new GameWindow(Options.Parse(args));
    window.Run();
    return 0;
}
catch (ArgumentException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
catch (Exception crash)
{
    Console.Error.WriteLine($"Thornmaw had to stop: {crash}");
    return 1;
}
