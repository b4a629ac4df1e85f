namespace Engine;

public interface IFixedStep { void FixedStep(); }

public interface IEveryFrame { void EveryFrame(); }

public interface IAfterFrame { void AfterFrame(); }

/// <summary>A volume of this node touches another one. One of the two is a trigger, and one has a <see cref="Body"/>.</summary>
public interface IContacts
{
    void ContactBegan(Volume other);
    void ContactStayed(Volume other);
    void ContactEnded(Volume other);
}

/// <summary>The same of two volumes that are both solid. Nothing holds them apart.</summary>
public interface ICollisions
{
    void CollisionBegan(Volume other);
    void CollisionStayed(Volume other);
    void CollisionEnded(Volume other);
}

public interface IClipEvents { void ClipEvent(string name, object? argument); }

/// <summary>Drawables of this node, any camera.</summary>
public interface ISeen
{
    void BecameVisible();
    void BecameHidden();
}

/// <summary>After the camera of this node has drawn.</summary>
public interface ICameraDrawn { void CameraDrawn(); }

public interface IAppEvents
{
    void AppPaused(bool paused);
    void AppFocused(bool focused);
}

public interface IDebugGui { void DrawDebugGui(); }
