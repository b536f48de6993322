using Thornmaw.Engine;

namespace Thornmaw.Client.Tests.Framework;

/// <summary>A game on a copy of its content, in which files may be changed.</summary>
public abstract class CopiedContent : OnlineGame
{
    private readonly string _original = Content.Folder;

    protected CopiedContent()
    {
        var copy = Path.Combine(Folder, "assets");
        foreach (var file in Directory.GetFiles(_original, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(copy, Path.GetRelativePath(_original, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
        Content.Folder = copy;
    }

    public override void Dispose()
    {
        Content.Folder = _original;
        base.Dispose();
        GC.SuppressFinalize(this);
    }
}
