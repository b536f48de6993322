using Thornmaw.Engine;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>Where the levels of the abilities are shown, one after the other.</summary>
public sealed class ButtonLevelSlotList : ZindleList<ButtonLevelSlot>;

/// <summary>Any component that shows a number.</summary>
[Storable]
public sealed class ButtonLevelSlot
{
    public Component? display;

    public void DisplayNumber(int number) => ((INumberDisplay)display!).DisplayNumber(number);
}
