namespace Meridel;

/// <summary>The ways to sign in. The login server knows them by number.</summary>
public enum LandingType
{
    Develop = 0,
    Password = 1,
    Guest = 2,
    Google = 3,
    Apple = 4, // Game Center
    FaceBook = 5,
    Token = 6,
    AppleId = 7,
}
