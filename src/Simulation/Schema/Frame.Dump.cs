using System.Text;

namespace Thornmaw.Simulation;

public sealed unsafe partial class Frame
{
    /// <summary>
    /// The frame as text for people, one value a line and each line with its full name, so that comparing the texts of two
    /// machines shows which values differ.
    /// </summary>
    public string DumpFrame()
    {
        var text = new StringBuilder("Globals\n");
        MemoryText.Write(text, "", (byte*)Global, typeof(Globals));
        text.Append("Entities\n");
        foreach (var kind in Kinds)
            for (var index = 0; index < kind.Slots; index++)
            {
                var entity = (Entity*)((byte*)EntitiesBlock + kind.Offset + index * kind.RecordSize);
                if (entity->_active)
                    MemoryText.Write(text, $"{kind.Type}{index}", (byte*)entity, kind.Record);
                else if (entity->_ref._version > 1)
                    text.Append($"{kind.Type}{index} free v{entity->_ref._version}\n");
            }
        return text.ToString();
    }
}
