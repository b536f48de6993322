using System.Globalization;
using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Single values as people write them into files: true, 0.5, "1 2 3", #FF8800, names of enumerations. What is written reads back
/// equal. Other projects register their own types.
/// </summary>
public static class ValueText
{
    private static readonly Dictionary<Type, Form> Forms = [];

    static ValueText()
    {
        Register(text => text, text => text);
        Register(ReadBool, value => value ? "true" : "false");
        Register(text => Whole(text, int.Parse), value => value.ToString(CultureInfo.InvariantCulture));
        Register(text => Whole(text, long.Parse), value => value.ToString(CultureInfo.InvariantCulture));
        Register(text => Whole(text, byte.Parse), value => value.ToString(CultureInfo.InvariantCulture));
        Register(text => Numbers(text, 1)[0], Text);
        Register(ReadDouble, value => value.ToString("R", CultureInfo.InvariantCulture));
        Register(text => new Vector2(Numbers(text, 2)), v => $"{Text(v.X)} {Text(v.Y)}");
        Register(text => new Vector3(Numbers(text, 3)), v => $"{Text(v.X)} {Text(v.Y)} {Text(v.Z)}");
        Register(text => new Vector4(Numbers(text, 4)), v => $"{Text(v.X)} {Text(v.Y)} {Text(v.Z)} {Text(v.W)}");
        Register(ReadRotation, q => $"{Text(q.X)} {Text(q.Y)} {Text(q.Z)} {Text(q.W)}");
        Register(ReadColor, WriteColor);
        Register(Hash128.Parse, hash => hash.ToString());
        Register(Curve.Parse, curve => curve.ToString());
        Register(Gradient.Parse, gradient => gradient.ToString());
        Register(Edges.Parse, edges => edges.ToString());
        Register(Shader.Parse, shader => shader.Name);
    }

    /// <summary>Registers a type. <paramref name="read"/> throws a FormatException that says what it expects.</summary>
    public static void Register<T>(Func<string, T> read, Func<T, string> write)
    {
        Forms[typeof(T)] = new(text => read(text), value => write((T)value));
        StoredForm.Forget();
    }

    public static bool Knows(Type type) => type.IsEnum || Forms.ContainsKey(type);

    /// <exception cref="FormatException">The text is no such value; the message says what was expected.</exception>
    public static object? Read(Type type, string text) =>
        type.IsEnum ? ReadEnum(type, text)
        : Forms.TryGetValue(type, out var form) ? form.Read(text)
        : throw new FormatException($"a {type.Name} cannot be written as text");

    public static string Write(object? value) =>
        value is null ? "" : Forms.TryGetValue(value.GetType(), out var form) ? form.Write(value) : value.ToString() ?? "";

    private static string Text(float value) => value.ToString("R", CultureInfo.InvariantCulture);

    private static bool ReadBool(string text) => text.Trim().ToLowerInvariant() switch
    {
        "true" => true,
        "false" => false,
        _ => throw new FormatException($"'{text}' is neither true nor false"),
    };

    private static T Whole<T>(string text, Func<string, NumberStyles, IFormatProvider, T> parse)
    {
        try
        {
            return parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);
        }
        catch (Exception exception) when (exception is FormatException or OverflowException)
        {
            throw new FormatException($"'{text}' is no whole number that fits");
        }
    }

    private static double ReadDouble(string text) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)
            ? value
            : throw new FormatException($"'{text}' is no number");

    private static float[] Numbers(string text, int count)
    {
        var parts = text.Split([' ', ',', '\t', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++)
            if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i]))
                throw new FormatException($"'{parts[i]}' is no number");
        if (count != 0 && parts.Length != count)
            throw new FormatException($"'{text}' has {parts.Length} numbers in place of {count}");
        return numbers;
    }

    // People write angles, x y z in degrees; files written by code keep the exact four parts.
    private static Quaternion ReadRotation(string text) => Numbers(text, 0) switch
    {
        [var x, var y, var z] => Rotations.Euler(x, y, z),
        [var x, var y, var z, var w] => new(x, y, z, w),
        _ => throw new FormatException($"'{text}' is neither three angles nor the four parts of a rotation"),
    };

    private static Color ReadColor(string text)
    {
        if (Color.TryParse(text.Trim(), out var color))
            return color;
        if (char.IsLetter(text.TrimStart().FirstOrDefault()))
            return Theme.Current.TryColor(text.Trim(), out color) ? color
                : throw new FormatException($"the theme has no colour '{text}'; it has {string.Join(", ", Theme.Current.ColorNames)}");
        if (text.Contains('#'))
            throw new FormatException($"'{text}' is no colour like #RRGGBB or #RRGGBBAA");
        return Numbers(text, 0) switch
        {
            [var r, var g, var b] => new(r, g, b),
            [var r, var g, var b, var a] => new(r, g, b, a),
            _ => throw new FormatException($"'{text}' is no colour like #RRGGBB, or numbers from 0 to 1"),
        };
    }

    // Uses the short form only if it is exact.
    private static string WriteColor(Color color) =>
        Color.TryParse(color.ToString(), out var same) && same == color
            ? color.ToString()
            : $"{Text(color.R)} {Text(color.G)} {Text(color.B)} {Text(color.A)}";

    private static object ReadEnum(Type type, string text)
    {
        if (Enum.TryParse(type, text.Replace('|', ','), out var value)
            && (Enum.IsDefined(type, value) || type.IsDefined(typeof(FlagsAttribute), false)))
            return value;
        throw new FormatException($"'{text}' is none of {string.Join(", ", Enum.GetNames(type))}");
    }

    private sealed record Form(Func<string, object?> Read, Func<object, string> Write);
}
