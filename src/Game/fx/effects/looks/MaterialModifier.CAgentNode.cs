/*
 * Keeps the looks laid on one unit as a stack and writes the top one into the materials that its
 * drawables own. ShowTop saves a copy of a material before overwriting it, in a cache that all
 * units share by material name and camp; when the last look goes, ShowSaved copies it back.
 * Prepare has to come first, as it notes the camp and the side that later calls work with.
 */
namespace Meridel;

public sealed partial class MaterialModifier
{
    /// <summary>The looks of one unit.</summary>
    public sealed class CAgentNode
    {
        /// <summary>Materials as they were before any look.</summary>
        internal static readonly Dictionary<(string Name, CampType Camp), Material> m_cAgentMaterialCache = [];

        public Agent? m_cAgent;

        /// <summary>
        /// Looks are equal by logic type and id, so another instance of the same look is found here
        /// too.
        /// </summary>
        private readonly List<CParamNode> m_aCurUsedMat = []; // the oldest first

        // As they were at the last look: it has to come off even when the unit has left its player.
        private CampType _camp;
        private bool _isOpposed;

        public int UsedMaterialCount => m_aCurUsedMat.Count;

        public bool HasMaterialEffect => m_aCurUsedMat.Count > 0;

        private List<Drawable>? Renderers => m_cAgent.OrNull()?.ChildrenRenderers;

        /// <summary>Lays a look on top. One that the unit has already moves there.</summary>
        public bool Prepare(CParamNode? cParam)
        {
            if (cParam is null || Renderers is null || m_cAgent!.Player is not { } player || Room.Current is null)
                return false;

            _camp = player.Camp;
            _isOpposed = m_cAgent.GetRelationType() == RelationType.Opposed;
            var isNew = !m_aCurUsedMat.Remove(cParam);
            m_aCurUsedMat.Add(cParam);
            ShowTop(withOverlay: isNew);
            return true;
        }

        public void Recovery(CParamNode? cParam)
        {
            var index = cParam is null || Renderers is null ? -1 : m_aCurUsedMat.IndexOf(cParam);
            if (index < 0)
                return;

            m_aCurUsedMat.RemoveAt(index);
            // Of looks A, B, C: taking C off shows B. Taking B off leaves index 1 = Count - 1, so
            // C is drawn again with its overlay for A. Taking A off changes nothing, as C still
            // lies on B.
            if (m_aCurUsedMat.Count == 0)
                ShowSaved();
            else if (index == m_aCurUsedMat.Count)
                ShowTop(withOverlay: false);
            else
                CheckAndRecoveryOverlay(index);
        }

        /// <summary>The look below the one at this index has gone: if that is the top, it may need another overlay.</summary>
        public void CheckAndRecoveryOverlay(int recoveryIdx)
        {
            if (recoveryIdx < 0 || recoveryIdx != m_aCurUsedMat.Count - 1 || Renderers is null)
                return;

            // With one look left nothing lies below it, so ShowTop only has to replace an overlay
            // by the plain look; a look without overlays is on show already.
            if (recoveryIdx > 0 || m_aCurUsedMat[0].m_OverlayMaterials is { Count: > 0 })
                ShowTop(withOverlay: true);
        }

        public void Reset()
        {
            if (m_aCurUsedMat.Count == 0 || Renderers is null)
                return;

            m_aCurUsedMat.Clear();
            ShowSaved();
        }

        public void ApplyProperty(MaterialPropertyVar[]? aProperties)
        {
            if (aProperties is null || Renderers is not { } renderers)
                return;

            foreach (var renderer in renderers)
            {
                if (renderer is not SkinDrawable { Own: { } material })
                    continue;

                foreach (var property in aProperties)
                    property.ApplyTo(material);
            }
        }

        public void UpdateMaterialPartialColor(Material? cMaterial, bool bPartialColorEx)
        {
            if (cMaterial.Exists() && cMaterial.Shader.Has(AGENT_COLOR_SHADER_PROPERTY))
                cMaterial.SetKeyword(AGENT_COLOR_SHADER_KEYWORD, bPartialColorEx);
        }

        /// <summary>
        /// Callers have made sure that a look is left and that the unit has drawables.
        /// </summary>
        private void ShowTop(bool withOverlay)
        {
            var top = m_aCurUsedMat[^1];
            var overlay = withOverlay && m_aCurUsedMat.Count > 1 ? top.GetOverlayMaterialById(m_aCurUsedMat[^2].m_id) : null;
            foreach (var renderer in Renderers!)
            {
                if (renderer is not SkinDrawable { Own: { } material })
                    continue;

                if (!m_cAgentMaterialCache.ContainsKey((material.Name, _camp)))
                    m_cAgentMaterialCache.Add((material.Name, _camp), new Material(material));

                // With neither an overlay nor a proper material, the drawable keeps what it shows.
                if ((overlay.OrNull() ?? top.GetProperMaterial(material.Name).OrNull()) is { } look)
                    Copy(look, material);
            }
        }

        private void ShowSaved()
        {
            foreach (var renderer in Renderers!)
            {
                if (renderer.Own is { } material && m_cAgentMaterialCache.TryGetValue((material.Name, _camp), out var saved))
                    Copy(saved, material);
            }
        }

        // The unit keeps its own texture and its side.
        private void Copy(Material look, Material into)
        {
            // Read before the copy, which would bring the look's texture along, and put back after
            // it. The keyword comes last, since its test has to see the new shader.
            var texture = into.MainTexture;
            into.Shader = look.Shader;
            into.CopyFrom(look);
            into.MainTexture = texture;
            UpdateMaterialPartialColor(into, _isOpposed);
        }
    }
}
