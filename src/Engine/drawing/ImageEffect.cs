namespace Engine;

/// <summary>A full-screen pass of the camera on this node.</summary>
public abstract class ImageEffect : Component { public Material? Material; }
