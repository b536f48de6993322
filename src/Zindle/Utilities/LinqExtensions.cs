using System.Collections;

namespace ZindleTools.Utilities;

/// <summary>What the standard sequence operations leave out.</summary>
public static class LinqExtensions
{
    private const string CollectionNull = "The Collection is null";
    private const string ActionNull = "The action is null";
    private const string FirstZipArgumentNull = "The first argument for .Zip() is null";
    private const string SecondZipArgumentNull = "The second argument for .Zip() is null";
    private const string SelectorZipArgumentNull = "The selector for .Zip() is null";

    /// <summary>Runs the action on every element before it returns.</summary>
    public static IEnumerable<T> ForEachAlloc<T>(this IEnumerable<T> collection, Action<T> action)
    {
        if (collection is null)
            throw new ArgumentNullException(nameof(collection), CollectionNull);
        if (action is null)
            throw new ArgumentNullException(nameof(action), ActionNull);
        foreach (var element in collection)
            action(element);
        return collection;
    }

    /// <summary>The last element ends up on top.</summary>
    public static Stack<T> ToStack<T>(this IEnumerable<T>? collection) => new(collection ?? []);

    /// <summary>Nothing for an index that the sequence does not reach, negative ones included.</summary>
    public static object? ElementAtOrDefault(this IEnumerable collection, int index) =>
        Enumerable.ElementAtOrDefault(collection.Cast<object?>(), index);

    /// <summary>Pairs up two sequences as they are walked, until either ends.</summary>
    public static IEnumerable<TResult> wZip<TFirst, TSecond, TResult>(
        this IEnumerable<TFirst> first, IEnumerable<TSecond> second, Func<TFirst, TSecond, TResult> resultSelector)
    {
        if (first is null)
            throw new ArgumentNullException(nameof(first), FirstZipArgumentNull);
        if (second is null)
            throw new ArgumentNullException(nameof(second), SecondZipArgumentNull);
        if (resultSelector is null)
            throw new ArgumentNullException(nameof(resultSelector), SelectorZipArgumentNull);
        return first.Zip(second, resultSelector);
    }
}
