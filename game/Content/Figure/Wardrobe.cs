using static Content.Figure.Joint;

namespace Content.Figure;

/// <summary>The figure's meshes. Bodies and headwear are in model space; weapons stand upright with the grip at the origin.</summary>
internal static class Wardrobe
{
    private static readonly Paint cloth = new(0x3B6FD1, IsCloth: true), skin = new(0xF3C49B), hair = new(0x8A4524), ink = new(0x2A2233);
    private static readonly Paint steel = new(0xC3CCD9), iron = new(0x6A7488), gold = new(0xF2BC4E), leather = new(0x6E452C), linen = new(0xEFE4CC);

    public static Shape Head() => new Shape()
        .Tube(skin, 6, new(1.29f, 0.065f, 0.06f, Neck), new(1.42f, 0.06f, 0.06f, Skull))
        .Tube(skin, 8, new(1.37f, 0.10f, 0.10f, Skull, Z: 0.03f), new(1.45f, 0.17f, 0.17f, Skull), new(1.65f, 0.175f, 0.17f, Skull),
            new(1.73f, 0.11f, 0.11f, Skull))
        .Tube(new(0xE5A67E), 4, new(1.475f, 0.02f, 0.025f, Skull, Z: 0.175f), new(1.53f, 0.012f, 0.005f, Skull, Z: 0.17f))
        .BothSides(new Shape()
            .Block(ink, 0.06f, new(1.55f, 0.017f, 0.012f, Skull, X: 0.062f, Z: 0.163f))
            .Block(skin, 0.07f, new(1.53f, 0.018f, 0.025f, Skull, X: 0.182f)));

    public static Shape Knight() => new Shape()
        .Tube(cloth, 8, new(0.66f, 0.235f, 0.17f), new(0.90f, 0.175f, 0.13f, Pelvis, Spine), new(1.02f, 0.18f, 0.135f, Spine))
        .Tube(steel, 8, new(1.00f, 0.19f, 0.145f, Spine), new(1.17f, 0.225f, 0.17f, Chest, Z: 0.01f), new(1.28f, 0.20f, 0.135f, Chest),
            new(1.33f, 0.10f, 0.09f, Chest))
        .Tube(gold, 4, new(1.07f, 0, 0, Chest, Z: 0.165f), new(1.16f, 0.05f, 0.02f, Chest, Z: 0.172f), new(1.23f, 0, 0, Chest, Z: 0.16f))
        .Tube(cloth, 4, new(0.50f, 0.27f, 0.012f, CapeHem, Z: -0.29f), new(0.92f, 0.23f, 0.014f, Cape, CapeHem, Z: -0.23f),
            new(1.30f, 0.15f, 0.02f, Cape, Z: -0.15f))
        .Belt(leather, 0.19f, 0.145f)
        .BothSides(Leg(iron, leather)
            .Block(steel, 0.11f, new(0.45f, 0.055f, 0.025f, LeftShin, X: 0.11f, Z: 0.07f))
            .Tube(steel, 6, new(1.17f, 0.10f, 0.11f, LeftShoulder, LeftArm, X: 0.29f), new(1.28f, 0.10f, 0.11f, LeftShoulder, X: 0.27f),
                new(1.335f, 0.05f, 0.06f, LeftShoulder, X: 0.23f))
            .Tube(cloth, 6, new(0.92f, 0.048f, 0.052f, LeftForearm, X: 0.295f), new(1.01f, 0.055f, 0.06f, LeftForearm, LeftArm, X: 0.29f),
                new(1.24f, 0.062f, 0.068f, LeftArm, X: 0.27f))
            .Tube(steel, 6, new(0.80f, 0.046f, 0.05f, LeftForearm, X: 0.30f), new(0.96f, 0.068f, 0.074f, LeftForearm, X: 0.295f))
            .Fist(leather));

    public static Shape Mage() => new Shape()
        .Tube(cloth, 8, new(0.72f, 0.225f, 0.165f), new(0.91f, 0.16f, 0.125f, Pelvis, Spine), new(1.16f, 0.19f, 0.14f, Chest), new(1.29f, 0.17f, 0.11f, Chest))
        .Tube(gold, 4, new(0.94f, 0.022f, 0.01f, Spine, Z: 0.124f), new(1.16f, 0.022f, 0.01f, Chest, Z: 0.138f))
        .Tube(linen, 8, new(1.15f, 0.25f, 0.165f, Chest), new(1.29f, 0.23f, 0.14f, Chest), new(1.35f, 0.10f, 0.09f, Chest, Neck))
        .Tube(linen, 4, new(0.86f, 0.02f, 0.012f, CapeHem, Z: -0.22f), new(1.08f, 0.13f, 0.02f, Cape, Z: -0.19f), new(1.30f, 0.13f, 0.03f, Cape, Z: -0.14f))
        .Belt(linen, 0.175f, 0.14f)
        .BothSides(Leg(ink, leather)
            .Tube(cloth, 6, new(0.36f, 0.135f, 0.185f, LeftThigh, X: 0.135f), new(0.80f, 0.095f, 0.135f, LeftThigh, Pelvis, X: 0.10f))
            .Tube(gold, 6, new(0.32f, 0.142f, 0.193f, LeftThigh, X: 0.137f), new(0.37f, 0.138f, 0.188f, LeftThigh, X: 0.135f))
            .Tube(cloth, 6, new(0.85f, 0.08f, 0.10f, LeftForearm, X: 0.30f, Z: -0.01f), new(1.01f, 0.055f, 0.06f, LeftForearm, LeftArm, X: 0.29f),
                new(1.26f, 0.06f, 0.065f, LeftArm, LeftShoulder, X: 0.25f))
            .Tube(gold, 6, new(0.815f, 0.087f, 0.109f, LeftForearm, X: 0.30f, Z: -0.012f), new(0.855f, 0.082f, 0.102f, LeftForearm, X: 0.30f, Z: -0.01f))
            .Fist(skin));

    public static Shape Hair() => HairBack(hair)
        .Tube(hair, 8, new(1.62f, 0.195f, 0.195f), new(1.71f, 0.185f, 0.19f), new(1.79f, 0.10f, 0.11f, Z: 0.01f))
        .Tube(hair, 4, new(1.575f, 0, 0, X: 0.12f, Z: 0.18f), new(1.66f, 0.085f, 0.025f, X: 0.04f, Z: 0.185f))
        .Tube(hair, 6, new(1.33f, 0, 0, Z: -0.30f), new(1.54f, 0.07f, 0.07f, Z: -0.31f), new(1.70f, 0.05f, 0.06f, Z: -0.25f),
            new(1.74f, 0.03f, 0.04f, Z: -0.19f))
        .Block(cloth, 0.07f, new(1.70f, 0.06f, 0.022f, Z: -0.20f));

    public static Shape Helmet() => HairBack(steel)
        .Tube(steel, 8, new(1.61f, 0.195f, 0.195f), new(1.72f, 0.18f, 0.18f), new(1.80f, 0.10f, 0.10f), new(1.83f, 0.02f, 0.02f))
        .Tube(gold, 8, new(1.60f, 0.205f, 0.205f), new(1.64f, 0.203f, 0.203f))
        .Tube(gold, 4, new(1.52f, 0.012f, 0.008f, Z: 0.205f), new(1.69f, 0.026f, 0.012f, Z: 0.20f))
        .Tube(cloth, 6, new(1.74f, 0.02f, 0.15f, Z: -0.07f), new(1.90f, 0.04f, 0.19f, Z: -0.08f), new(1.98f, 0.012f, 0.09f, Z: -0.10f));

    public static Shape Hat() => HairBack(linen)
        .Tube(cloth, 10, new(1.635f, 0.33f, 0.33f), new(1.68f, 0.19f, 0.19f))
        .Tube(gold, 8, new(1.66f, 0.192f, 0.192f), new(1.73f, 0.172f, 0.172f))
        .Tube(cloth, 8, new(1.72f, 0.168f, 0.168f), new(1.90f, 0.09f, 0.09f, Z: -0.03f), new(2.02f, 0.045f, 0.05f, Z: -0.10f), new(2.06f, 0, 0, Z: -0.24f));

    public static Shape Sword() => new Shape()
        .Tube(gold, 6, new(-0.15f, 0.015f, 0.015f), new(-0.12f, 0.035f, 0.035f), new(-0.085f, 0.015f, 0.015f))
        .Tube(leather, 6, new(-0.09f, 0.02f, 0.02f), new(0.09f, 0.02f, 0.02f))
        .Block(gold, 0.04f, new(0.10f, 0.028f, 0.125f))
        .Tube(new(0xE8EFF8), 6, new(0.12f, 0.016f, 0.05f), new(0.66f, 0.016f, 0.058f), new(0.80f, 0, 0));

    public static Shape Staff() => new Shape()
        .Tube(leather, 6, new(-0.62f, 0.016f, 0.016f), new(0.62f, 0.024f, 0.024f))
        .Tube(gold, 6, new(0.56f, 0.026f, 0.026f), new(0.68f, 0.062f, 0.062f))
        .Tube(new(0x7FE8FF), 4, new(0.66f, 0.02f, 0.02f), new(0.77f, 0.06f, 0.06f), new(0.93f, 0, 0));

    private static Shape Leg(Paint trousers, Paint boot) => new Shape()
        .Tube(trousers, 6, new(0.28f, 0.058f, 0.062f, LeftShin, X: 0.11f), new(0.44f, 0.068f, 0.074f, LeftShin, LeftThigh, X: 0.11f),
            new(0.78f, 0.085f, 0.095f, LeftThigh, X: 0.105f))
        .Tube(boot, 6, new(0.08f, 0.058f, 0.064f, LeftFoot, X: 0.11f), new(0.16f, 0.058f, 0.064f, LeftShin, X: 0.11f),
            new(0.33f, 0.078f, 0.084f, LeftShin, X: 0.11f))
        .Tube(boot, 4, new(0, 0.068f, 0.095f, LeftFoot, X: 0.11f, Z: 0.02f), new(0.10f, 0.06f, 0.085f, LeftFoot, X: 0.11f, Z: 0.015f))
        .Tube(boot, 4, new(0, 0.066f, 0.05f, LeftToe, X: 0.11f, Z: 0.15f), new(0.075f, 0.052f, 0.035f, LeftToe, X: 0.11f, Z: 0.13f));

    private static Shape Fist(this Shape shape, Paint paint) => shape.Tube(paint, 6,
        new(0.675f, 0.035f, 0.045f, LeftHand, X: 0.30f), new(0.74f, 0.055f, 0.065f, LeftHand, X: 0.30f), new(0.83f, 0.038f, 0.042f, LeftHand, X: 0.30f));

    private static Shape Belt(this Shape shape, Paint paint, float width, float depth) => shape
        .Tube(paint, 8, new(0.87f, width + 0.005f, depth + 0.003f, Pelvis, Spine), new(0.945f, width, depth, Pelvis, Spine))
        .Block(gold, 0.085f, new(0.908f, 0.042f, 0.012f, Pelvis, Spine, Z: depth + 0.004f));

    /// <summary>Covers the back and the sides of the head.</summary>
    private static Shape HairBack(Paint paint) =>
        new Shape().Tube(paint, 8, new(1.41f, 0.165f, 0.10f, Z: -0.09f), new(1.52f, 0.19f, 0.12f, Z: -0.08f), new(1.65f, 0.19f, 0.15f, Z: -0.045f));
}
