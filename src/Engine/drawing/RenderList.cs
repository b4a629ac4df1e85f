/*
 * Passes own consecutive runs of items, and items refer by start and count to runs in the shared
 * arrays. The arrays may be longer than what is filled, so only the counts tell what is valid.
 */
namespace Engine;

/// <summary>One frame as flat lists of ready items.</summary>
public sealed class RenderList
{
    public Pass[] Passes = [];
    public int PassCount;
    public DrawItem[] Items = [];
    public Vertex[] Triangles = [];
    public Matrix4x4[] Matrices = [];
    public Uniform[] Uniforms = [];
}

public struct Pass
{
    /// <summary>0 = screen.</summary>
    public int Target;
    public int FirstItem, ItemCount;
    public bool ClearColor, ClearDepth;
    public Color Background;
    public Matrix4x4 View, Projection;
}

public struct DrawItem
{
    /// <summary>Mesh 0 means plain triangles from the list.</summary>
    public int Program, Mesh, First, Count, Matrix, MatrixCount, Uniform, UniformCount;
    public Blend Blend;
    public bool DepthTest, DepthWrite, Cull;
    public Rect Scissor;
}

/// <summary>
/// Carries either a value or a texture handle; the builder leaves the other at its default.
/// </summary>
public struct Uniform
{
    public int Property, Texture;
    public Vector4 Value;
}

public enum Blend { None, Alpha, Add }
