namespace QUON.GameUtil.Random;

/// <summary>A deterministic generator (MT19937), so that client and server draw the same numbers from the same seed.</summary>
public class QUONRandom
{
    public const int MAX_SEED_NUM = 624;
    public const uint BATTLE_RANDOM_MAX = 10000;

    private readonly uint[] state = new uint[MAX_SEED_NUM];
    private uint currentSeed;
    private int next;

    public QUONRandom(int randSeed) => seed = (uint)randSeed;

    /// <summary>Setting the seed restarts the sequence, even with the same value.</summary>
    public uint seed
    {
        get => currentSeed;
        set
        {
            currentSeed = value;
            Init();
        }
    }

    /// <summary>Restarts the sequence. Unlike standard MT19937, the first 624 draws use the untwisted state; peers rely on that.</summary>
    public void Init()
    {
        next = 0;
        state[0] = currentSeed;
        for (uint i = 1; i < MAX_SEED_NUM; i++)
            state[i] = 1812433253 * (state[i - 1] ^ (state[i - 1] >> 30)) + i;
    }

    public uint Random()
    {
        if (next == MAX_SEED_NUM)
            Twist();
        uint y = state[next++];
        y ^= y >> 11;
        y ^= (y << 7) & 0x9D2C5680;
        y ^= (y << 15) & 0xEFC60000;
        return y ^ (y >> 18);
    }

    public uint Next() => Random();

    /// <summary>A number below the absolute value of <paramref name="maxValue"/>; 0 means no bound.</summary>
    public uint Next(int maxValue)
    {
        uint drawn = Random();
        return maxValue == 0 ? drawn : (uint)(drawn % (long)maxValue);
    }

    /// <summary>A number between the bounds, inclusive and in either order. Equal bounds don't advance the sequence.</summary>
    public uint Next(uint minValue, uint maxValue)
    {
        if (minValue == maxValue)
            return minValue;
        uint min = Math.Min(minValue, maxValue);
        uint span = Math.Max(minValue, maxValue) - min + 1;
        uint drawn = Random();
        return span == 0 ? drawn : min + drawn % span;
    }

    /// <summary>A number from 0 to 10000 inclusive.</summary>
    public uint NextPercent() => Random() % (BATTLE_RANDOM_MAX + 1);

    private void Twist()
    {
        for (int i = 0; i < MAX_SEED_NUM; i++)
        {
            uint y = (state[i] & 0x80000000) | (state[(i + 1) % MAX_SEED_NUM] & 0x7FFFFFFF);
            state[i] = state[(i + 397) % MAX_SEED_NUM] ^ (y >> 1) ^ ((y & 1) * 0x9908B0DF);
        }

        next = 0;
    }
}
