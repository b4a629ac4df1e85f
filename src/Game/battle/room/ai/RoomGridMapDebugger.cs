/*
 * Redraws the whole map every frame once a map is set and the shader has arrived; the two may come
 * in either order, and until then nothing is drawn. Paint turns cells, dots and corner marks into
 * one list of squares, four vertices each. Upload then cuts that list into meshes, which are kept
 * from frame to frame and destroyed with the component.
 */
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>
/// Paints a grid map on the ground: black through red to yellow by weight, white outside its valid rows. Dots mark
/// the free cells of the last pick's band, a green and a red square the map's lowest and highest corner.
/// </summary>
public sealed class RoomGridMapDebugger : Component, IEveryFrame
{
    private const string ShaderPath = "Others/Shader/CustomShader/VertexColorUnlit.shader";
    /// <summary>
    /// A multiple of 4, so no square is split between two meshes, and the highest index is 63999.
    /// </summary>
    private const int VerticesPerMesh = 64000; // indices have 16 bits
    private const float RedWeight = 5;
    private const float Lift = 0.01f; // metres between the layers

    private static readonly Color BandColor = new(0.9f, 0.9f, 0), MinColor = new(0, 1, 0), MaxColor = new(1, 0, 0);

    public Color mInvalidColor = Color.White, mNeutralColor = Color.Black;
    public Color mPositiveColor = new(1, 0, 0), mPositiveColor2 = new(1, 1, 0);

    /// <summary>For scripts: no weight is below 0.</summary>
    public Color mNegativeColor = new(0, 0, 1), mNegativeColor2 = new(0, 1, 1);

    private readonly List<Mesh> _meshes = [];
    private readonly List<Vertex> _vertices = [];
    private readonly List<ushort> _indices = [];
    private RoomGridMap? mMap;
    private Material? _material;

    public void SetMap(RoomGridMap? map) => mMap = map;

    public void Release() => Node.Destroy();

    protected override void OnStarted() =>
        ResourceBundleManager.Instance.LoadResource(ShaderPath, null, typeof(Shader), OnShaderLoaded);

    protected override void OnDestroyed()
    {
        mMap = null;
        foreach (var mesh in _meshes)
            mesh.Destroy();
    }

    void IEveryFrame.EveryFrame()
    {
        if (mMap is null || _material is null)
            return;

        Paint(mMap);
        Upload();
    }

    internal Color ColorOf(RoomGridMap map, int row, int col)
    {
        if (row < map.MinValidRow || row > map.MaxValidRow)
            return mInvalidColor;

        // Weight 5 gives 1, pure red; 7 gives 1.4, two fifths of the way to yellow; from 10 on it
        // stays yellow.
        var share = map.WeightAt(row, col) / RedWeight;
        return share <= 1
            ? Mix(mNeutralColor, mPositiveColor, share)
            : Mix(mPositiveColor, mPositiveColor2, MathF.Min(share - 1, 1));
    }

    private void OnShaderLoaded(EngineObject? loaded, HandleParam? param)
    {
        if (loaded is Shader shader)
            _material = new Material(shader);
        else
            Repo.LogError("Load influence map shader failed, invalid object type.");
    }

    private void Paint(RoomGridMap map)
    {
        const float Size = RoomGridMap.GridSize;
        _vertices.Clear();
        var floor = map.MinPosition.Y;
        for (var row = 0; row < map.RowCount; row++)
        {
            for (var col = 0; col < map.ColCount; col++)
            {
                var middle = map.MinPosition + new Vector3(col + 0.5f, 0, row + 0.5f) * Size;
                AddSquare(middle, Size, ColorOf(map, row, col));
                // The band may reach beyond the map, but the loop visits just the map's own rows.
                // IsOccupiedAt also tests the ground when that is due, so painting fills the map's
                // stored answers.
                if (row >= map.minRow && row <= map.maxRow && !map.IsOccupiedAt(row, col))
                    AddSquare(map.PointOf(row, col) with { Y = floor + Lift }, Size / 2, BandColor);
            }
        }

        // Lifted above the dots, which are lifted above the cells, so that no two layers share a
        // plane.
        AddSquare(map.MinPosition with { Y = floor + 2 * Lift }, 1, MinColor);
        AddSquare(map.MaxPosition with { Y = floor + 2 * Lift }, 1, MaxColor);
    }

    private void AddSquare(Vector3 middle, float side, Color color)
    {
        for (var corner = 0; corner < 4; corner++)
        {
            var uv = new Vector2(corner % 2, corner / 2);
            var position = middle + new Vector3(uv.X - 0.5f, 0, uv.Y - 0.5f) * side;
            _vertices.Add(new Vertex { Position = position, Normal = Vector3.UnitY, Uv = uv, Color = Vertex.Pack(color) });
        }
    }

    private void Upload()
    {
        // Meshes are added and not taken away: 20000 squares make 80000 vertices and need two.
        while (_meshes.Count * VerticesPerMesh < _vertices.Count)
            AddMesh();

        ReadOnlySpan<Vertex> left = CollectionsMarshal.AsSpan(_vertices);
        // When fewer vertices come than before, a surplus mesh gets an empty slice, so no old
        // squares stay on show.
        foreach (var mesh in _meshes)
        {
            var count = Math.Min(left.Length, VerticesPerMesh);
            mesh.Set(left[..count], Triangles(squares: count / 4));
            left = left[count..];
        }
    }

    private void AddMesh()
    {
        var drawable = Node.Add<MeshDrawable>();
        drawable.Shared = _material;
        _meshes.Add(drawable.Mesh = new Mesh());
    }

    /// <summary>
    /// The pattern is the same for every mesh, so one list grows to the largest need and its
    /// beginning is handed out. Square 1 gives 4, 6, 5 and 6, 7, 5, two triangles wound the same
    /// way. The span looks into the list itself, so use it before the list grows again.
    /// </summary>
    private ReadOnlySpan<ushort> Triangles(int squares)
    {
        ReadOnlySpan<int> corners = [0, 2, 1, 2, 3, 1];
        for (var i = _indices.Count; i < squares * 6; i++)
            _indices.Add((ushort)(i / 6 * 4 + corners[i % 6]));

        return CollectionsMarshal.AsSpan(_indices)[..(squares * 6)];
    }

    private static Color Mix(Color from, Color to, float share) => new(
        Mathfx.Lerp(from.R, to.R, share), Mathfx.Lerp(from.G, to.G, share),
        Mathfx.Lerp(from.B, to.B, share), Mathfx.Lerp(from.A, to.A, share));
}
