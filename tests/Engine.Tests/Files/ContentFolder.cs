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
        // First, or a folder that can't be deleted would take the game's own from all tests that follow.
        Content.Folder = _before;
        Directory.Delete(own, recursive: true);
    }
}
