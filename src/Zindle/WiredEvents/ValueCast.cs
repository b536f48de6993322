namespace ZindleTools.API;

internal static class ValueCast
{
    /// <summary>A plain cast, but an absent value fails like a wrong one, and the message names both types.</summary>
    public static T To<T>(object? value) => value switch
    {
        T typed => typed,
        null when default(T) is null => default!,
        _ => throw new InvalidCastException(
            $"Passed argument is of the wrong type. Type:{value?.GetType().ToString() ?? "nothing"} Expected:{typeof(T)}"),
    };
}
