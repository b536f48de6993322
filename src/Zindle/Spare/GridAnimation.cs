using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw;

/// <summary>Covers a panel with black squares and takes them away at random, a handful at a time. Then it destroys itself.</summary>
public sealed class GridAnimation : InterfaceBehaviour
{
    /// <summary>Plays its trigger "Play" when the last square is gone.</summary>
    public Animator? anim;

    /// <summary>Columns.</summary>
    public int width = 1;

    /// <summary>Rows.</summary>
    public int height = 1;

    /// <summary>Seconds for the whole.</summary>
    public float duration;

    /// <summary>In how many handfuls the squares go.</summary>
    public int passes = 1;

    private readonly List<Image> blockList = [];
    private GridLayout? grid;

    public void SetupGrid()
    {
        this.RequireComponent(ref grid);
        grid!.Columns = Math.Max(width, 1);
        grid.CellSize = RectTransform.Rect.Size / new Vector2(Math.Max(width, 1), Math.Max(height, 1));
        for (var i = 0; i < width * height; i++)
        {
            var square = new SceneObject("black_square_grid", Transform).AddComponent<Image>();
            square.Color = Color.Black;
            blockList.Add(square);
        }
    }

    public IEnumerator StartAnim()
    {
        var rounds = Math.Max(passes, 1);
        var handful = Math.Max(blockList.Count / rounds, 1);
        while (blockList.Count > 0)
        {
            if (blockList.Count < handful)
            {
                foreach (var square in blockList)
                    square.SceneObject.Destroy();
                blockList.Clear();
            }
            for (var i = 0; i < handful && blockList.Count > 0; i++)
                Clear(Dice.Range(0, Math.Max(blockList.Count - 1, 1)));
            yield return Wait.Seconds(duration / rounds);
        }
        if (anim.IsAlive())
            anim.SetTrigger("Play");
        SceneObject.Destroy();
    }

    /// <summary>Takes one square away; it leaves the list a frame later.</summary>
    public IEnumerator Fade(Image image, int index)
    {
        image.RayTarget = false;
        if (image.Color.A > 0)
        {
            image.Color = Color.Clear;
            yield return Wait.Seconds(0);
        }
        blockList.RemoveAt(index);
    }

    protected override void OnFirstFrame()
    {
        SetupGrid();
        StartRoutine(StartAnim());
    }

    // The square keeps its place, or the others would move up.
    private void Clear(int index)
    {
        blockList[index].Color = Color.Clear;
        blockList[index].RayTarget = false;
        blockList.RemoveAt(index);
    }
}
