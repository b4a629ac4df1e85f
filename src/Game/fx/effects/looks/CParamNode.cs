namespace Meridel;

/// <summary>One look that a unit can be given, and who asks for it.</summary>
public sealed class CParamNode
{
    private const string OwnCopy = " (Instance)";
    private const StringComparison AnyCase = StringComparison.OrdinalIgnoreCase; // materials are named for their files

    public enum ELogicType { EffectType, DamageRange, Buff, Max }

    public ELogicType m_logicType;
    public int m_id = -1;
    /// <summary>For every material that has no override.</summary>
    public Material? m_templateMaterial;
    /// <summary>Each is named for what it replaces and when: "tread_MM_Buff_2_MM".</summary>
    public List<Material?> m_overrideMaterials = [];
    /// <summary>Shown in place of the others when this look is laid over a certain one.</summary>
    public List<Overlay>? m_OverlayMaterials;

    public Material? GetProperMaterial(string? strMaterialName)
    {
        if (m_overrideMaterials is not { Count: > 0 } || string.IsNullOrEmpty(strMaterialName))
            return m_templateMaterial;

        var end = strMaterialName.IndexOf(OwnCopy, StringComparison.Ordinal);
        var replaced = end < 0 ? strMaterialName : strMaterialName.AsSpan(0, end);
        Span<char> mark = stackalloc char[48];
        mark.TryWrite($"_MM_{m_logicType}_{m_id}_MM", out var length);
        foreach (var material in m_overrideMaterials)
        {
            var name = material.OrNull()?.Name ?? "";
            var isAsLong = name.Length == replaced.Length + length;
            if (isAsLong && name.StartsWith(replaced, AnyCase) && name.EndsWith(mark[..length], AnyCase))
                return material;
        }

        return m_templateMaterial;
    }

    public Material? GetOverlayMaterialById(int overlayId)
    {
        if (overlayId == -1 || m_OverlayMaterials is null)
            return null;

        foreach (var overlay in m_OverlayMaterials)
        {
            if (overlay.m_Id == overlayId)
                return overlay.m_Material;
        }

        return null;
    }

    public override bool Equals(object? obj) => obj is CParamNode other && other.m_logicType == m_logicType && other.m_id == m_id;

    public override int GetHashCode() => HashCode.Combine(m_logicType, m_id);

    public sealed class Overlay
    {
        /// <summary>Of the look below.</summary>
        public int m_Id = -1;
        public Material? m_Material;
    }
}
