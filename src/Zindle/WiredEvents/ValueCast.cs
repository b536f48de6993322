namespace ZindleTools.API;

internal static class ValueCast
{
    /// <summary>A plain cast, but an absent value fails like a wrong one, and the message names both types.</summary>
    /// <param name="value">What was handed over.</param>
    /// <param name="position">Where it stands among the arguments.</param>
    public static T To<T>(object? value, int position = 0) => value switch
    {
        T typed => typed,
        null when default(T) is null => default!,
        _ => throw new InvalidCastException(
            $"Passed argument 'args[{position}]' is of the wrong type. Type:{value?.GetType().ToString() ?? "nothing"} Expected:{typeof(T)}"),
    };
}
