/*
 * Pairs the name of a shader property with a value of one of four kinds, so that an array of mixed
 * kinds can go through ApplyMaterialPropertyForAgent. The base class turns the name into an id
 * once, at construction; each subclass holds its value and hands both to Material.Set in ApplyTo.
 * The value fields stay writable, so one object can be applied again with another value, while
 * name and kind are fixed.
 */
namespace Meridel;

public sealed partial class MaterialModifier
{
    /// <summary>A value for one property of a material.</summary>
    public abstract class MaterialPropertyVar(string strName, MaterialPropertyVar.EPropertyType eType)
    {
        public enum EPropertyType { None, Float, Color, Vector, Texture, Max }

        private protected readonly int _property = Shader.Id(strName);

        public string PropertyName { get; } = strName;

        public EPropertyType PropertyType => eType;

        internal abstract void ApplyTo(Material material);
    }

    public sealed class MatPropVarFloat(string strName, float fValue) : MaterialPropertyVar(strName, EPropertyType.Float)
    {
        public float m_fValue = fValue;

        internal override void ApplyTo(Material material) => material.Set(_property, m_fValue);
    }

    public sealed class MatPropVarColor(string strName, Color cValue) : MaterialPropertyVar(strName, EPropertyType.Color)
    {
        public Color m_cValue = cValue;

        internal override void ApplyTo(Material material) => material.Set(_property, m_cValue);
    }

    public sealed class MatPropVarVector(string strName, Vector4 vValue) : MaterialPropertyVar(strName, EPropertyType.Vector)
    {
        public Vector4 m_vValue = vValue;

        internal override void ApplyTo(Material material) => material.Set(_property, m_vValue);
    }

    public sealed class MatPropVarTexture(string strName, Texture? cValue) : MaterialPropertyVar(strName, EPropertyType.Texture)
    {
        public Texture? m_cValue = cValue;

        internal override void ApplyTo(Material material) => material.Set(_property, m_cValue);
    }
}
