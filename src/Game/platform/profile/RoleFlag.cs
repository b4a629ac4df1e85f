namespace Meridel;

/// <summary>Bits of the flag word that the server keeps for each player.</summary>
public enum ENUM_ROLE_FLAG
{
    CHAEXTRAINFO_FLAG_NONE = 0,
    CHAEXTRAINFO_FLAG_NEWCHA = 1,
    ROLE_FORBIDCHAT = 4,
    ROLE_FLAG_IS_RENAME = 8,
}

public static class RoleFlag
{
    /// <summary>Whether the player has chosen a new name.</summary>
    public static bool CheckRoleFlag(int flag) => (flag & (int)ENUM_ROLE_FLAG.ROLE_FLAG_IS_RENAME) != 0;
}
