/*
 * Checks what the canvas hands to the renderer: the mesh a shape builds, and the layer that joins
 * meshes into batches. A test places elements, runs a frame so that shapes build and the layer is
 * filled, then reads Mesh for one shape in its own coordinates, or the layer's Vertices and
 * Batches for the whole canvas. Square and Doubled are small helpers that count builds and make
 * the order of edits visible. Quads come as two triangles of six vertices, which is why counts
 * here are multiples of 6. Layers and the glyph atlas are reached through static members, so they
 * are read after the frame that fills them.
 */
namespace Engine.Tests;

public class UiDrawingTests
{
    /// <summary>
    /// A shape with a mesh known in advance, 10 x 10 to the right of and below its pivot. It counts
    /// its builds so that a test can tell a rebuild from a mere move.
    /// </summary>
    private sealed class Square : UiShape
    {
        public int Builds;

        protected override void Build(UiMesh mesh)
        {
            Builds++;
            mesh.AddQuad(new Vector2(0, -10), new Vector2(10, 0), Vector2.Zero, Vector2.One, Vertex.Pack(Color));
        }
    }

    /// <summary>
    /// Scales the corners and then shifts them by 1. The shift makes the order of two such edits
    /// show in the result, as two scalings alone would give the same either way.
    /// </summary>
    private sealed class Doubled : Component, IMeshEdit
    {
        public float By = 2;

        public void Edit(UiMesh mesh)
        {
            for (var i = 0; i < mesh.Vertices.Count; i++)
                mesh.Vertices[i] = mesh.Vertices[i] with { Position = mesh.Vertices[i].Position * By + new Vector3(1, 0, 0) };
        }
    }

    [Theory]
    [InlineData(true, 32, 1)]
    [InlineData(true, 200, 6)] // too large for the atlas
    [InlineData(false, 32, 6)]
    public void Small_pictures_in_the_atlas_share_a_draw_with_texts(bool inAtlas, int side, int draws)
    {
        using var ui = new TestUi();
        var texture = new Texture(side, side);
        // Marks the lower left pixel so that it can be found again, wherever the picture ends up
        // in a shared texture.
        texture.Set(0, 0, new Color(1, 0, 0));
        for (var i = 0; i < 3; i++)
        {
            var picture = TestUi.Element<Picture>(ui.Root, i * 60, 0, 50, 20);
            (picture.Sprite, picture.InAtlas) = (new Sprite(texture, new Rect(0, 0, side, side), default), inAtlas);
            // The label is a child of its picture, so pictures and texts alternate in drawing
            // order. Without a common texture that makes 3 x 2 = 6 draws.
            TestUi.Element<Label>(picture.Node, 0, 0, 50, 20).Text = "7";
        }

        ui.Frame();

        var layer = ui.Canvas.Layer;
        var shown = layer.Batches[0].Texture!;
        // Uv runs from 0 to 1, so times the side it gives the pixel that the first corner shows.
        // Width serves both axes, as the textures here are square.
        var lowerLeft = layer.Vertices[0].Uv * shown.Width;
        Assert.Equal(draws, layer.BatchCount);
        Assert.Equal(new Color(1, 0, 0), shown.Get((int)MathF.Round(lowerLeft.X), (int)MathF.Round(lowerLeft.Y)));
    }

    [Fact]
    public void An_outlined_number_pops_and_fades_with_the_glyphs_that_it_has()
    {
        using var ui = new TestUi();
        var number = TestUi.Element<Label>(ui.Root, 100, 100, 50, 30);
        (number.Text, number.Outline, number.KeepsGlyphs) = ("8", 2, true);
        ui.Frame();
        var before = number.Mesh.Vertices.ToArray();

        for (var scale = 0.2f; scale < 2; scale += 0.07f)
        {
            number.Node.LocalScale = new Vector3(scale);
            // The scale stays below 2, so the alpha stays below 1.
            number.Color = Color.White with { A = scale / 2 };
            ui.Frame(2);
            // Unchanged texture coordinates show that the label goes on with the glyphs of its
            // first frame instead of fetching others for each scale.
            Assert.Equal(before.Select(corner => corner.Uv), number.Mesh.Vertices.Select(corner => corner.Uv));
        }

        // The rim comes first, is 2 pixels larger, black, and fades with the digit.
        var (rim, digit) = (number.Mesh.Vertices[0], number.Mesh.Vertices[6]);
        // Both are the same corner, as the rim's quad takes the vertices 0 to 5. The distance
        // stays 2 although the node is scaled by now, because the mesh is in the label's own
        // units.
        Assert.Equal(new Vector3(2, 2, 0), digit.Position - rim.Position);
        // The mask keeps the alpha in the highest byte and clears the colour, which leaves black
        // with the digit's alpha.
        Assert.Equal(digit.Color & 0xff000000, rim.Color);
    }

    [Fact]
    public void A_screen_full_of_bars_and_numbers_is_one_draw_and_makes_no_garbage()
    {
        using var ui = new TestUi();
        // The strings are made ahead, since making them in Step would count as garbage.
        var texts = Enumerable.Range(0, 100).Select(i => $"{i}").ToArray();
        var (bars, numbers) = (new List<Slider>(), new List<Label>());
        for (var i = 0; i < 200; i++)
        {
            var piece = TestUi.Element<Slider>(ui.Root, i % 20 * 60, i / 20 * 60, 50, 20);
            piece.Bar = TestUi.Element<Picture>(piece.Node, 0, 0, 0, 0).Node.Get<UiRect>();
            bars.Add(piece);
            // Gives 5 labels to sliders with an even index and none to the others: 100 x 5 = 500.
            for (var j = 0; j < 5 - i % 2 * 5; j++)
                numbers.Add(TestUi.Element<Label>(piece.Node, j * 10, 0, 30, 20));
        }

        // Lets buffers grow and glyphs enter the atlas before the measuring begins. The texts
        // repeat after 100 steps, so 200 show them all.
        for (var i = 0; i < 200; i++)
            Step(i); // all numbers have been seen

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 300; i++)
            Step(i);

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(500, numbers.Count);
        Assert.Equal(1, UiDrawing.Layers[0].BatchCount);

        void Step(int frame)
        {
            for (var i = 0; i < bars.Count; i++)
            {
                bars[i].Value = (i + frame) % 100 / 100f;
                // Goes 1 to the left in even frames and 1 back in odd ones, so the bars move in
                // each step but never drift away.
                bars[i].Node.LocalPosition += new Vector3(frame % 2 * 2 - 1, 0, 0);
            }

            for (var i = 0; i < numbers.Count; i++)
                numbers[i].Text = texts[(frame + i) % 100];

            ui.Frame();
        }
    }

    [Fact]
    public void Moving_or_fading_a_shape_does_not_rebuild_it()
    {
        using var ui = new TestUi();
        var group = TestUi.Element(ui.Root, 0, 0, 100, 100).Node.Add<UiGroup>();
        var square = TestUi.Element<Square>(group.Node, 0, 0, 10, 10);
        ui.Frame();
        var layer = UiDrawing.Layers[0];
        // The stamp stands still while the layer stays the same and grows when its contents
        // change.
        var stamp = layer.Stamp;

        ui.Frame(5);
        Assert.Equal(stamp, layer.Stamp); // nothing is sent again

        square.Node.LocalPosition += new Vector3(30, 0, 0);
        group.Alpha = 0.5f;
        ui.Frame();

        Assert.Equal(1, square.Builds);
        Assert.True(layer.Stamp > stamp);
        // The canvas's upper left corner is (-640, 360). The square's first vertex lies 10 below
        // it and has moved 30 to the right: (-610, 350).
        Assert.Equal(new Vector3(-610, 350, 0), layer.Vertices[0].Position); // on the canvas, whose middle is 0
        // White with the group's alpha of one half, which rounds to 0x80 in the highest byte.
        Assert.Equal(0x80FFFFFFu, layer.Vertices[0].Color);
    }

    [Fact]
    public void Mesh_edits_run_after_the_build_in_order()
    {
        using var ui = new TestUi();
        var square = TestUi.Element<Square>(ui.Root, 0, 0, 10, 10);
        square.Node.Add<Doubled>();
        square.Node.Add<Doubled>().By = 10;

        ui.Frame();

        // Vertex 2 is the upper right corner, with x = 10. In the other order the result would be
        // (10 x 10 + 1) x 2 + 1 = 203.
        Assert.Equal(new Vector3(211, 0, 0), square.Mesh.Vertices[2].Position); // (10 x 2 + 1) x 10 + 1
    }

    [Fact]
    public void Neighbours_with_the_same_look_are_one_batch()
    {
        using var ui = new TestUi();
        var sprite = new Sprite(new Texture(8, 8), new Rect(0, 0, 8, 8), Vector2.Zero);
        TestUi.Element<Picture>(ui.Root, 0, 0, 10, 10);
        TestUi.Element<Label>(ui.Root, 0, 0, 50, 50).Text = "a";
        TestUi.Element<Picture>(ui.Root, 0, 0, 10, 10).Sprite = sprite;
        TestUi.Element<Picture>(ui.Root, 0, 0, 10, 10).Sprite = sprite;
        var last = TestUi.Element<Picture>(ui.Root, 0, 0, 10, 10);
        ui.Frame();
        // The plain picture and the letter share 12 vertices and the two sprites the next 12. The
        // last picture looks like the first, but drawing order keeps it behind the sprites, so it
        // needs a batch of its own.
        Assert.Equal([12, 12, 6], Counts());

        last.Sprite = sprite;
        ui.Frame();
        Assert.Equal([12, 18], Counts());

        sprite.Destroy();
        ui.Frame(2);
        Assert.Equal([12], Counts()); // what is gone draws nothing

        // Batches may hold more entries than are in use, so only the first BatchCount are looked
        // at.
        static IEnumerable<int> Counts() =>
            UiDrawing.Layers[0].Batches.Take(UiDrawing.Layers[0].BatchCount).Select(b => b.Count);
    }

    [Fact]
    public void Masks_nest_by_intersection()
    {
        using var ui = new TestUi();
        ui.Canvas.FixedScale = 2;
        var outer = TestUi.Element<AreaMask>(ui.Root, 10, 10, 100, 100);
        var inner = TestUi.Element<AreaMask>(outer.Node, 50, -20, 100, 60);
        TestUi.Element<Picture>(inner.Node, 0, 0, 500, 500);
        TestUi.Element<Picture>(inner.Node, 300, 0, 10, 10); // outside: not drawn at all

        ui.Frame();

        // From 60 to 110 and, seen from the top, from 10 to 50; two pixels each.
        var layer = UiDrawing.Layers[0];
        // The outer mask covers 10 to 110 both ways, the inner one 60 to 160 across and -10 to 50
        // down. Clip counts in pixels from the lower edge: 50 units down are 100 pixels, and 720 -
        // 100 = 620. The last batch is taken because the masks have pictures of their own, which
        // are drawn earlier.
        Assert.Equal(new Rect(120, 620, 100, 80), layer.Batches[layer.BatchCount - 1].Clip);
        Assert.Equal(6, layer.Batches[layer.BatchCount - 1].Count);
    }

    [Fact]
    public void A_bordered_picture_stretches_its_middle_without_seams()
    {
        using var ui = new TestUi();
        var picture = TestUi.Element<Picture>(ui.Root, 0, 0, 100, 50);
        picture.Sprite = new Sprite(new Texture(40, 40), new Rect(0, 0, 40, 40), Vector2.Zero, border: new Vector4(10, 5, 20, 15));
        picture.Kind = PictureKind.Bordered;

        ui.Frame();

        // Pairs a place with its texture coordinate. A seam would show as a fifth pair, with one
        // place reading two spots of the texture. The borders keep their size, so across the cuts
        // lie at 10 and 100 - 20 = 80, and in the texture at 10 / 40 and 20 / 40.
        var places = picture.Mesh.Vertices.Select(v => (v.Position.X, v.Uv.X)).Distinct().Order();
        Assert.Equal([(0, 0), (10, 0.25f), (80, 0.5f), (100, 1)], places);
        places = picture.Mesh.Vertices.Select(v => (v.Position.Y, v.Uv.Y)).Distinct().Order();
        Assert.Equal([(-50, 0), (-45, 0.125f), (-15, 0.625f), (0, 1)], places);
        Assert.Equal(9 * 6, picture.Mesh.Vertices.Count);
    }

    [Theory]
    [InlineData(FillKind.Horizontal, 1, 0.25f, 25)]
    [InlineData(FillKind.Vertical, 0, 0.25f, 25)]
    [InlineData(FillKind.Quarter, 0, 0.5f, 50)]
    [InlineData(FillKind.Half, 2, 0.5f, 50)]
    [InlineData(FillKind.Circle, 2, 0.125f, 12.5f)]
    [InlineData(FillKind.Circle, 1, 0.75f, 75)]
    [InlineData(FillKind.Circle, 0, 1, 100)]
    public void A_filled_picture_shows_its_share(FillKind kind, int origin, float fill, float expected)
    {
        using var ui = new TestUi();
        var picture = TestUi.Element<Picture>(ui.Root, 0, 0, 10, 10);
        (picture.Kind, picture.FillKind, picture.FillOrigin, picture.Fill) = (PictureKind.Filled, kind, origin, fill);

        ui.Frame();

        // The picture has an area of 100, so the expected area is the fill in percent. Area does
        // not tell which part is shown; the next test looks at that for the circle.
        Assert.Equal(expected, AreaOf(picture.Mesh), 0.01f);
    }

    [Fact]
    public void A_circle_fills_clockwise_from_its_origin()
    {
        using var ui = new TestUi();
        var picture = TestUi.Element<Picture>(ui.Root, 0, 0, 10, 10);
        (picture.Kind, picture.FillKind, picture.FillOrigin, picture.Fill) = (PictureKind.Filled, FillKind.Circle, 2, 0.25f);

        ui.Frame();

        // The middle is at (5, -5), and origin 2 is the top. A quarter turn clockwise from there
        // stays right of and above the middle, with 0.01 allowed for rounding.
        Assert.All(picture.Mesh.Vertices, v => Assert.True(v.Position is { X: > 4.99f, Y: > -5.01f })); // upper right
    }

    [Fact]
    public void Texts_stay_right_when_the_glyph_atlas_has_to_grow()
    {
        using var ui = new TestUi();
        var first = TestUi.Element<Label>(ui.Root, 0, 0, 100, 50);
        (first.Text, first.Style) = ("I", new TextStyle { Size = 60 });
        ui.Frame();
        var side = GlyphAtlas.Texture.Width;

        // Twenty sizes of ten digits ask for 200 large glyphs, more than the atlas has room for at
        // its first size.
        for (var i = 0; i < 20; i++)
        {
            var big = TestUi.Element<Label>(ui.Root, 0, 0, 1200, 700);
            (big.Text, big.Style) = ("0123456789", new TextStyle { Size = 190 + i });
        }

        ui.Frame();

        Assert.True(GlyphAtlas.Texture.Width > side);
        var (low, high) = (first.Mesh.Vertices[0].Uv, first.Mesh.Vertices[2].Uv);
        // Vertices 0 and 2 are opposite corners, so their mean is the middle of the glyph. The
        // first label was not touched, so its coordinates have to follow the atlas to its new side
        // for this to hit the letter.
        var middle = (low + high) / 2 * GlyphAtlas.Texture.Width;
        Assert.Equal(1, GlyphAtlas.Texture.Get((int)middle.X, (int)middle.Y).A); // the stem of the I
    }

    /// <summary>
    /// Adds up the triangles, each as half the length of a cross product. Abs makes the winding
    /// irrelevant, and triangles that overlap count twice, so they would show as too large an area.
    /// An empty mesh gives 0; the vertex count must be a multiple of 3.
    /// </summary>
    private static float AreaOf(UiMesh mesh)
    {
        var area = 0f;
        for (var i = 0; i < mesh.Vertices.Count; i += 3)
        {
            var (a, b, c) = (mesh.Vertices[i].Position, mesh.Vertices[i + 1].Position, mesh.Vertices[i + 2].Position);
            area += MathF.Abs(Vector3.Cross(b - a, c - a).Z) / 2;
        }

        return area;
    }
}
