using Microsoft.CodeAnalysis;

namespace Thornmaw.FolderOrder;

/// <summary>
/// What <c>Folders.txt</c> says: a line for each step, with the folders that stand on it, and "FILE uses FOLDER: REASON" for each exception.
/// </summary>
internal sealed class Folders
{
    private const string Uses = " uses ";

    private readonly string _root;
    private readonly Dictionary<string, int> _ranks = [];
    private readonly HashSet<(string File, string Folder)> _exceptions = [];

    public Folders(string root, IEnumerable<string> lines)
    {
        _root = root + Path.DirectorySeparatorChar;
        var step = 0;
        foreach (var line in lines.Where(static line => line.Length > 0 && line[0] != '#'))
        {
            if (line.IndexOf(Uses, StringComparison.Ordinal) is var uses and > 0)
            {
                _exceptions.Add((line.Substring(0, uses), line.Substring(uses + Uses.Length).Split(':')[0]));
            }
            else
            {
                step++;
                foreach (var folder in line.Split(' '))
                    _ranks[folder] = step;
            }
        }
    }

    /// <summary>The file's path below the project's folder, with forward slashes.</summary>
    public string PathOf(SyntaxTree tree) =>
        (tree.FilePath.StartsWith(_root, StringComparison.Ordinal) ? tree.FilePath.Substring(_root.Length) : tree.FilePath).Replace('\\', '/');

    public static string FolderOf(string path) => path.Split('/')[0];

    /// <summary>What stands in no folder comes last.</summary>
    public int RankOf(string path) => _ranks.TryGetValue(FolderOf(path), out var rank) ? rank : int.MaxValue;

    public bool MayUse(string user, string used) => RankOf(used) <= RankOf(user) || _exceptions.Contains((user, FolderOf(used)));
}
