namespace Thornmaw.Arena;

/// <summary>The numbered pictures of a tour, and the faults that were found on the way.</summary>
/// <param name="only">Only pictures with this word in their name are drawn. All keep their numbers.</param>
internal sealed class Album(string folder, string only)
{
    private readonly string _folder = Directory.CreateDirectory(folder).FullName;
    private readonly HashSet<string> _faults = [];
    private string _page = "start";
    private int _pages;
    private int _saved;

    /// <summary>Turns to the next page, and has its picture saved if that is wanted.</summary>
    public void Add(string name, Action<string> savePicture)
    {
        _page = $"{++_pages:00}-{name}";
        if (!name.Contains(only, StringComparison.OrdinalIgnoreCase))
            return;
        savePicture(Path.Combine(_folder, $"{_page}.png"));
        _saved++;
        Console.WriteLine($"{_page}.png");
    }

    /// <summary>Tells of a fault, at the first page that has it.</summary>
    public void Complain(string fault)
    {
        if (_faults.Add(fault))
            Console.WriteLine($"FAULT at {_page}: {fault}");
    }

    /// <returns>Whether all went well.</returns>
    public bool Close()
    {
        if (_saved == 0)
            Complain($"No picture has '{only}' in its name.");
        Console.WriteLine($"{_saved} of {_pages} pictures are in {_folder}; {_faults.Count} faults.");
        return _faults.Count == 0;
    }
}
