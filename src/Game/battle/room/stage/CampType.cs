/*
 * Numbers the camps 0 to 3, making Count 4; RelationType likewise runs 0 to 2, with Count 3.
 */
namespace Meridel;

public enum CampType
{
    [AliasName("Invalid, do not choose this")] Invalid = -1,
    [AliasName("Camp 1")] Camp1,
    [AliasName("Camp 2")] Camp2,
    [AliasName("Camp 3")] Camp3,
    [AliasName("Camp 4")] Camp4,
    [AliasName("Number of camps, do not choose this")] Count,
}

public enum RelationType { Neutral, Allied, Opposed, Count }
