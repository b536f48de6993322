using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Something that a catalogue names and describes.</summary>
public interface ICatalogItem
{
    CatalogItem CatalogItem { get; set; }
}

/// <summary>Something whose values a catalogue or a replay can change.</summary>
public interface IJsonOverwritable
{
    /// <summary>Takes the values that the text names. A faulty text throws and changes nothing.</summary>
    void JsonOverwrite(string? json);

    string ToJSON();
}

/// <summary>A wrapper that the server's catalogue names and tunes. Until that arrives it has the record that came with the game.</summary>
public abstract class CatalogAsset<T> : LockstepAsset<T>, ICatalogItem, IJsonOverwritable where T : AssetObject
{
    private CatalogItem? catalogItem;
    private (string? Path, Sprite? Sprite) _picture;

    public CatalogItem CatalogItem
    {
        get => catalogItem ??= Looks.ShippedTexts.Describe(Guid);
        set => catalogItem = value;
    }

    /// <summary>The picture that the catalogue names.</summary>
    protected Sprite? Picture
    {
        get
        {
            if (_picture.Path != CatalogItem.ItemImageUrl)
                _picture = (CatalogItem.ItemImageUrl, CatalogItem.LoadPicture());
            return _picture.Sprite;
        }
    }

    protected abstract IJsonSerializer<T> Serializer { get; }

    public virtual void JsonOverwrite(string? json) => MatchContent.Change(Serializer.MergeLoad(Settings, json));

    public virtual string ToJSON() => Serializer.ToJSON(Settings);
}
