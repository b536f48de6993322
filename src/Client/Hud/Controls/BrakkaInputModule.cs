using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The match's input module. It also tells whether a pointer is busy with the interface.</summary>
public sealed class BrakkaInputModule : StandaloneInputModule
{
    public bool IsHoveringOrDraggingElement
    {
        get
        {
            foreach (var pointer in Pointers)
                if (pointer.PointerEnter.IsAlive() || pointer.Dragging && pointer.PointerDrag.IsAlive())
                    return true;
            return false;
        }
    }
}
