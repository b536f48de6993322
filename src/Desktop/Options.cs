using System.Globalization;
using Thornmaw.Client.DevScenes;

namespace Thornmaw.Desktop;

/// <summary>What the command line asks of the window.</summary>
public sealed record Options(string? PicturePath = null, float PictureAfter = 1, string? Scene = null, string? AssetHost = null, int? Quality = null)
{
    public static string Usage =>
        $"""
        Usage: play [options]
          --size 1280x720      size of the window; without it, two thirds of the screen
          --quality LEVEL      low, medium or high; without it, as high as the machine can keep up with
          --scene NAME         open one of the scenes below at once
          --server HOST:PORT   play on this server, now and from now on; "local" returns to the built-in one
          --trust FINGERPRINT  with --server: the fingerprint that the server prints when it starts
          --data FOLDER        keep account and settings here, for a second player on one machine
          --assets HOST/PATH   look for new content on this server
          --picture FILE       save what the window shows as a PNG, then close
          --after SECONDS      with --picture: how long to wait first (1)
        Scenes: {SceneNames}
        """;

    public (int Width, int Height)? Size { get; init; }
    public string? Server { get; init; }
    public string? Trust { get; init; }
    public string? DataFolder { get; init; }

    /// <exception cref="ArgumentException">Its message tells the player what is wrong.</exception>
    public static Options Parse(string[] args)
    {
        DeveloperScenes.Define();
        var options = new Options();
        for (var i = 0; i < args.Length; i += 2)
        {
            var value = i + 1 < args.Length ? args[i + 1] : throw new ArgumentException($"{args[i]} needs a value, or is unknown.\n{Usage}");
            options = args[i] switch
            {
                "--size" => options.WithSize(value),
                "--scene" when DeveloperScenes.Names.Contains(value) => options with { Scene = value },
                "--scene" => throw new ArgumentException($"There is no scene '{value}'.\n{Usage}"),
                "--quality" when Engine.Quality.Names.ToList()
                    .FindIndex(name => name.Equals(value, StringComparison.OrdinalIgnoreCase)) is var level and >= 0 =>
                    options with { Quality = level },
                "--server" => options with { Server = value },
                "--trust" => options with { Trust = value },
                "--data" => options with { DataFolder = value },
                "--assets" => options.WithAssetHost(value),
                "--picture" => options with { PicturePath = value },
                "--after" when float.TryParse(value, CultureInfo.InvariantCulture, out var seconds) && seconds >= 0 =>
                    options with { PictureAfter = seconds },
                _ => throw new ArgumentException($"Not understood: {args[i]} {value}\n{Usage}"),
            };
        }
        return options;
    }

    private static string SceneNames
    {
        get
        {
            try
            {
                return string.Join(",\n        ", DeveloperScenes.Names.Chunk(8).Select(static line => string.Join(", ", line)));
            }
            catch (DirectoryNotFoundException lack)
            {
                return lack.Message;
            }
        }
    }

    private Options WithAssetHost(string text)
    {
        var host = text.StartsWith("http://", StringComparison.OrdinalIgnoreCase) ? text["http://".Length..] : text;
        return Uri.TryCreate($"http://{host}/", UriKind.Absolute, out var address) && host.Length > 0 && !host.Contains(' ') && address.Host.Length > 0
            ? this with { AssetHost = host.TrimEnd('/') }
            : throw new ArgumentException($"Not an asset host: {text}. Write it like assets.example or assets.example:8080/thornmaw.");
    }

    private Options WithSize(string text)
    {
        var parts = text.Split('x');
        if (parts.Length == 2 && int.TryParse(parts[0], out var width) && int.TryParse(parts[1], out var height)
            && width is >= 320 and <= 16384 && height is >= 200 and <= 16384)
            return this with { Size = (width, height) };
        throw new ArgumentException($"Not a window size: {text}. Write it like 1280x720.");
    }
}
