/*
 * The values index SceneManager's scene list, so their order matters.
 */
namespace Meridel;

public enum SceneType { Invalid = -1, Update, Login, Loading, City, Battle, Count }
