namespace ZindleTools.Collections;

/// <summary>What an editor shows around a stored dictionary.</summary>
public abstract class BaseSerializableDictionary
{
    public string keyName;
    public string valueName;
    public string newKeyName;
    public bool drawSelection;

    protected BaseSerializableDictionary(string keyName, string valueName, string newKeyName) =>
        (this.keyName, this.valueName, this.newKeyName) = (keyName, valueName, newKeyName);
}
