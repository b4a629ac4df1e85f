namespace Meridel;

internal static class AnchoredPosition
{
    extension(Node node)
    {
        /// <summary>An element's place as seen from its anchors, with the node's depth. Of any other node the local position.</summary>
        public Vector3 Anchored
        {
            get => node.Get<UiRect>() is { } rect ? new(rect.Place, node.LocalPosition.Z) : node.LocalPosition;
            set
            {
                if (node.Get<UiRect>() is { } rect)
                {
                    rect.Place = new(value.X, value.Y);
                    value = node.LocalPosition with { Z = value.Z };
                }

                node.LocalPosition = value;
            }
        }
    }
}
