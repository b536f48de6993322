namespace Thornmaw.Engine.Tests;

/// <summary>A content folder for one test, in place of the game's own. It holds only what no game can do without.</summary>
public sealed class ContentFolder : IDisposable
{
    private readonly string _before = Content.Folder;

    public ContentFolder()
    {
        Content.Folder = Directory.CreateTempSubdirectory("thornmaw-content-").FullName;
        Write("controls.txt", "");
    }

    public void Write(string name, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Content.PathOf(name))!);
        File.WriteAllText(Content.PathOf(name), text);
    }

    public void Dispose()
    {
        var own = Content.Folder;
        // Done first: if the folder can't be deleted, the tests that follow still find the game's own content.
        Content.Folder = _before;
        Directory.Delete(own, recursive: true);
    }
}
