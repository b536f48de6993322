namespace ZindleTools.API;

/// <summary>Something whose content can be written to a stream and read back.</summary>
public interface IZindleSavable
{
    void Reset();

    object GetSerilizableObject();

    /// <summary>False, and nothing changes, when the data is of another kind.</summary>
    bool SetSerilizableObject(object? data);
}

/// <summary>Writes one graph of objects to a stream and reads it back.</summary>
public interface IObjectFormatter
{
    void Serialize(Stream stream, object graph);

    object? Deserialize(Stream stream);
}

public static class ZindleSavableExtensions
{
    /// <summary>Closes the stream, also after a failure.</summary>
    public static Stream Save(this IZindleSavable savable, Stream stream, IObjectFormatter formatter)
    {
        using (stream)
            formatter.Serialize(stream, savable.GetSerilizableObject());
        return stream;
    }

    /// <summary>Closes the stream, also after a failure.</summary>
    public static bool Load(this IZindleSavable savable, Stream stream, IObjectFormatter formatter)
    {
        using (stream)
            return savable.SetSerilizableObject(formatter.Deserialize(stream));
    }
}
