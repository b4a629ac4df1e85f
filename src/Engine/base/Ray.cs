/*
 * Holds the direction as given: nothing here makes its length 1.
 */
namespace Engine;

public record struct Ray(Vector3 Origin, Vector3 Direction);
