/// <summary>The attach points of a skeleton.</summary>
public enum EStickBone
{
    Head = 0,
    Head_UI = 1,
    Chest = 2,
    LeftHand = 3,
    RightHand = 4,
    LeftArm = 5,
    RightArm = 6,
    LeftLeg = 7,
    RightLeg = 8,
    LeftFoot = 9,
    RightFoot = 10,
    NB_Bottom = 11,
    EX_0 = 12,
    EX_1 = 13,
    EX_2 = 14,
    MaxCount = 15,
}
