using System.Numerics;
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
internal sealed unsafe class FaultScreen(NativeWindow window, InterfaceSurface surface, string reason)
{
    private static readonly SKColor Paper = new(0xF2, 0xF5, 0xFA), Gold = new(0xFF, 0xC9, 0x4A), Bark = new(0x2A, 0x1B, 0x0C);

    private readonly SKFont _title = Font("BlackItalic", 64), _body = Font("Regular", 30), _label = Font("BlackItalic", 34);

    /// <summary>In pixels from the top left.</summary>
    private SKRect _button;

    public void Show()
    {
        while (true)
        {
            if (window.IsSeen)
            {
                Devices.ScreenSize = window.Size;
                OpenGl.Gl.ClearColor(0.09f, 0.15f, 0.2f, 1);
                OpenGl.Gl.Clear(ClearBufferMask.ColorBufferBit);
                surface.Draw(Draw);
                window.Show();
            }
            SDL_Event happened;
            SDL_WaitEvent(&happened);
            do
            {
                if (Closes(happened))
                    return;
            }
            while (SDL_PollEvent(&happened));
        }
    }

    private bool Closes(in SDL_Event happened) => happened.Type switch
    {
        SDL_EventType.SDL_EVENT_KEY_DOWN => happened.key.key is SDL_Keycode.SDLK_ESCAPE or SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_SPACE,
        SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN => true,
        // Only a click on the button counts. One elsewhere may have been meant to bring the window to the front.
        SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP => IsOnButton(new Vector2(happened.button.x, happened.button.y) * SDL_GetWindowPixelDensity(window.Handle)),
        SDL_EventType.SDL_EVENT_FINGER_UP => IsOnButton(new Vector2(happened.tfinger.x, happened.tfinger.y) * Devices.ScreenSize),
        _ => false,
    };

    private bool IsOnButton(Vector2 place) => _button.Contains(place.X, place.Y);

    private void Draw(SKCanvas canvas)
    {
        var size = Devices.ScreenSize;
        canvas.Save();
        canvas.Scale(Math.Min(size.X / 1920, size.Y / 1080));
        var width = size.X / canvas.TotalMatrix.ScaleX;
        using var paint = new SKPaint { Color = Gold, IsAntialias = true };
        canvas.DrawText("Thornmaw can't start", 120, 200, SKTextAlign.Left, _title, paint);
        paint.Color = Paper;
        var y = 290f;
        foreach (var line in reason.Split('\n').SelectMany(paragraph => Wrap(paragraph, _body, width - 240)))
        {
            canvas.DrawText(line, 120, y, SKTextAlign.Left, _body, paint);
            y += 42;
        }
        paint.Color = Gold;
        var button = SKRect.Create(120, y + 10, 260, 84);
        _button = canvas.TotalMatrix.MapRect(button);
        canvas.DrawRoundRect(button, 16, 16, paint);
        paint.Color = Bark;
        canvas.DrawText("Close", button.MidX, y + 64, SKTextAlign.Center, _label, paint);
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
