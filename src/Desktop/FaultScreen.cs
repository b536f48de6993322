using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;
using Thornmaw.Engine;
using static SDL.SDL3;

namespace Thornmaw.Desktop;

/// <summary>
/// Tells why the game can't start, and waits until the player closes it. It needs none of the game's files, since any of them may be
/// the one that is missing.
/// </summary>
internal sealed class FaultScreen(NativeWindow window, InterfaceSurface surface, string reason)
{
    private const int FrameMilliseconds = 30;

    private static readonly SKColor Paper = new(0xF2, 0xF5, 0xFA), Gold = new(0xFF, 0xC9, 0x4A), Bark = new(0x2A, 0x1B, 0x0C);

    public unsafe void Show()
    {
        while (true)
        {
            SDL_Event happened;
            while (SDL_PollEvent(&happened))
                if (Closes(happened))
                    return;
            OpenGl.Gl.ClearColor(0.09f, 0.15f, 0.2f, 1);
            OpenGl.Gl.Clear(ClearBufferMask.ColorBufferBit);
            surface.Draw(Draw);
            window.Show();
            Thread.Sleep(FrameMilliseconds);
        }
    }

    private static bool Closes(in SDL_Event happened) => happened.Type switch
    {
        SDL_EventType.SDL_EVENT_KEY_DOWN => happened.key.key is SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_SPACE,
        SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN => true,
        SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP or SDL_EventType.SDL_EVENT_FINGER_UP => true,
        _ => false,
    };

    private void Draw(SKCanvas canvas)
    {
        var size = Devices.ScreenSize;
        canvas.Save();
        canvas.Scale(Math.Min(size.X / 1920, size.Y / 1080));
        var width = size.X / canvas.TotalMatrix.ScaleX;
        using var title = Font("BlackItalic", 64);
        using var body = Font("Regular", 30);
        using var paint = new SKPaint { Color = Gold, IsAntialias = true };
        canvas.DrawText("Thornmaw can't start", 120, 200, SKTextAlign.Left, title, paint);
        paint.Color = Paper;
        var y = 290f;
        foreach (var line in reason.Split('\n').SelectMany(paragraph => Wrap(paragraph, body, width - 240)))
        {
            canvas.DrawText(line, 120, y, SKTextAlign.Left, body, paint);
            y += 42;
        }
        paint.Color = Gold;
        canvas.DrawRoundRect(120, y + 10, 260, 84, 16, 16, paint);
        paint.Color = Bark;
        using var button = Font("BlackItalic", 34);
        canvas.DrawText("Close", 250, y + 64, SKTextAlign.Center, button, paint);
        canvas.Restore();
    }

    private static SKFont Font(string cut, float size) =>
        new(SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", $"Roboto-{cut}.ttf")) ?? SKTypeface.Default, size);

    private static IEnumerable<string> Wrap(string paragraph, SKFont font, float width)
    {
        var line = "";
        foreach (var word in paragraph.Split(' '))
        {
            var longer = line == "" ? word : $"{line} {word}";
            if (line != "" && font.MeasureText(longer) > width)
            {
                yield return line;
                line = word;
            }
            else
            {
                line = longer;
            }
        }
        yield return line;
    }
}
