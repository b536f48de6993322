namespace Thornmaw.Engine.Tests;

/// <summary>An empty content folder for one test, in place of the game's own.</summary>
public sealed class ContentFolder : IDisposable
{
    private readonly string _before = Content.Folder;

    public ContentFolder() => Content.Folder = Directory.CreateTempSubdirectory("thornmaw-content-").FullName;

    public void Write(string name, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Content.PathOf(name))!);
        File.WriteAllText(Content.PathOf(name), text);
    }

    public void Dispose()
    {
        Directory.Delete(Content.Folder, recursive: true);
        Content.Folder = _before;
    }
}
