using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Draws one record into its part of a screen.</summary>
public interface IuiLoader<in T>
{
    void LoadToUI(T? record);
}

/// <summary>Draws one record, with additional data.</summary>
public interface IuiLoader<in T, in TExtra>
{
    void LoadToUI(T? record, TExtra extra);
}

/// <summary>Draws a data asset.</summary>
public interface ILockstepAssetUILoader<in T> : IuiLoader<T> where T : LockstepAsset;

/// <summary>Draws an item of a catalogue.</summary>
public interface ICatalogItemUILoader : IuiLoader<CatalogItem>;
