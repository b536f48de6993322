using System.Numerics;

namespace Thornmaw.Client;

/// <summary>Fills the wild: nests, the lair with its bones, flowers and ferns, and the deep jungle beyond the cliffs.</summary>
internal static class ArenaWilds
{
    private const float Depth = 15;

    public static void Build(Props props, ArenaPlan plan)
    {
        foreach (var camp in plan.Camps)
            Camp(props, camp);
        Lair(props, plan.Lair);
        Undergrowth(props, plan);
        Banks(props, plan);
        Jungle(props, plan);
    }

    private static void Camp(Props props, ArenaCamp camp)
    {
        for (var i = 0; i < 7; i++)
        {
            var angle = i * MathF.Tau / 7 + props.Next(-0.3f, 0.3f);
            var place = camp.Place + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (camp.HasBeasts ? 3.7f : 2.3f);
            props.Put(props.Pick("fern", "mushroom", "fern"), place, props.Next(0, 360), props.Next(0.55f, 0.9f));
        }
        if (camp.HasBeasts)
            props.Put("nest", camp.Place + new Vector2(2.4f, 1.9f), props.Next(0, 360), 0.9f);
    }

    private static void Lair(Props props, Vector2 lair)
    {
        // The rib cages lie with their backbone at the far side, open towards whoever comes in.
        props.Put("ribs", lair + new Vector2(-7.2f, -2.5f), 24, 0.9f);
        props.Put("ribs", lair + new Vector2(7.4f, -3), -28, 0.85f);
        props.Put("skull", lair + new Vector2(5.6f, 2.4f), 210, 0.85f);
        props.Put("skull", lair + new Vector2(-5.4f, 3.2f), 130, 0.6f);
        for (var i = 0; i < 9; i++)
            props.Put("bones", lair + new Vector2(props.Next(-7, 7), props.Next(-6, 5)), props.Next(0, 360), props.Next(0.7f, 1.2f));
    }

    private static void Undergrowth(Props props, ArenaPlan plan)
    {
        var count = (int)(plan.Reach.X * plan.Reach.Y / 8);
        for (var i = 0; i < count; i++)
        {
            var place = new Vector2(props.Next(-1, 1), props.Next(-1, 1)) * plan.Reach;
            if (!props.IsMeadow(place, 0.9f))
                continue;
            // Plants of a kind stand together, and each half of the map has its own kinds, which tell players where they are.
            var kind = place.X < 0
                ? props.Pick("fern", "fern", "fern", "flowers", "pebbles")
                : props.Pick("sprout", "sprout", "mushroom", "mushroom", "pebbles");
            props.Put(kind, place, props.Next(0, 360), props.Next(0.65f, 1));
            var next = place + new Vector2(props.Next(-1.3f, 1.3f), props.Next(-1.3f, 1.3f));
            if (props.IsMeadow(next, 0.6f))
                props.Put(kind, next, props.Next(0, 360), props.Next(0.4f, 0.7f));
        }
    }

    private static void Banks(Props props, ArenaPlan plan)
    {
        SteppingStones(props, plan);
        for (var i = 0; i < plan.Reach.X * plan.Reach.Y; i++)
        {
            var place = new Vector2(props.Next(-1, 1), props.Next(-1, 1)) * plan.Reach;
            var toWater = props.ToWater(place);
            if (toWater is < -3 or > 0.3f || props.IsOnPath(place) || plan.DistanceToWalls(place) < 0.5f)
                continue;
            if (toWater > -0.5f)
                props.Put(props.Pick("reeds", "reeds", "pebbles"), place, props.Next(0, 360), props.Next(0.7f, 1.1f));
            else if (toWater < -0.9f && i % 3 == 0)
                props.Put("lilies", place, props.Next(0, 360), props.Next(0.7f, 1.1f));
        }
    }

    /// <summary>Flat stones lead through each ford, just above the water.</summary>
    private static void SteppingStones(Props props, ArenaPlan plan)
    {
        foreach (var lane in plan.Lanes)
        {
            for (var corner = 1; corner < lane.Length; corner++)
            {
                var (from, way) = (lane[corner - 1], lane[corner] - lane[corner - 1]);
                for (var gone = 0f; gone < way.Length(); gone += 1.7f)
                {
                    var place = from + way * (gone / way.Length()) + new Vector2(props.Next(-0.3f, 0.3f), props.Next(-0.6f, 0.6f));
                    if (props.ToWater(place) < -0.7f)
                        props.Put("boulder", place, props.Next(0, 360), new Vector3(0.42f, 0.17f, 0.36f) * props.Next(0.8f, 1.15f));
                }
            }
        }
    }

    private static void Jungle(Props props, ArenaPlan plan)
    {
        var reach = plan.Reach;
        for (var x = -reach.X - Depth; x <= reach.X + Depth; x += 4.6f)
            for (var z = -reach.Y - Depth; z <= reach.Y + Depth; z += 4.2f)
            {
                var place = new Vector2(x + props.Next(-1.4f, 1.4f), z + props.Next(-1.2f, 1.2f));
                var beyond = MathF.Max(MathF.Abs(place.X) - reach.X, MathF.Abs(place.Y) - reach.Y);
                if (beyond < 3.2f || props.ToWater(place) < 0.8f)
                    continue;
                // In the south the camera stands among the trees, so they stay low there.
                var isNear = place.Y < -reach.Y;
                if (isNear && beyond < 5)
                    props.Put(props.Pick("bush", "fern"), place, props.Next(0, 360), props.Next(0.9f, 1.4f));
                else if (isNear)
                    props.Put(props.Pick("bush", "tree", "palm"), place, props.Next(0, 360), props.Next(0.7f, 1));
                else
                    props.Put(props.Pick("giant", "tree", "tree", "palm"), place, props.Next(0, 360), props.Next(1, 1.35f));
            }
    }
}
