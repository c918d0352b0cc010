using Engine.Application;
using Engine.Hosting;

namespace Engine.Tests.Application;

public sealed class CallbackTests
{
    private const int Steps = 60, MaxDepth = 3;

    /// <summary>Listeners add, remove, clear, throw and start nested rounds. Each call must be the one that a plain list of the round's listeners names next.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_round_calls_those_registered_when_it_began_less_those_removed_meanwhile(bool isOneShot)
    {
        using var host = new HeadlessHost();
        foreach (int seed in Seeds.Many(500))
        {
            new Run(isOneShot, new Random(seed)).Play();
        }
    }

    [Fact]
    public void A_round_allocates_nothing()
    {
        using var host = new HeadlessHost();
        int calls = 0;
        Action? field = null;
        for (int i = 0; i < 5; i++)
        {
            field += () => calls++;
        }

        Assert.Equal(0, Allocations.Of(() => Callbacks.Run(ref field), 100));
        Assert.True(calls >= 500);
    }

    private sealed class Run(bool isOneShot, Random random)
    {
        private readonly List<Action<int>> registered = [];
        private readonly List<List<Action<int>>> rounds = [];
        private Action<int>? field;
        private bool isRight = true;

        public void Play()
        {
            for (int step = 0; step < Steps; step++)
            {
                Act();
            }

            Assert.True(isRight);
            Assert.Equal(registered.Count, field?.GetInvocationList().Length ?? 0);
        }

        private void Act()
        {
            switch (random.Next(20))
            {
                case < 10:
                    Add();
                    break;
                case < 15 when registered.Count > 0:
                    Remove(registered[random.Next(registered.Count)]);
                    break;
                case 15 when rounds.Count > 0 && rounds[^1].Count > 0:
                    Remove(rounds[^1][^1]);
                    break;
                case 16 when random.Next(3) == 0:
                    Clear();
                    break;
                case > 16 when rounds.Count < MaxDepth:
                    StartRound();
                    break;
            }
        }

        private void Add()
        {
            Action<int>? self = null;
            self = round =>
            {
                // An assertion would only be logged here.
                isRight &= round == rounds.Count && rounds[^1].FirstOrDefault() == self;
                rounds[^1].Remove(self!);
                for (int i = random.Next(3); i > 0; i--)
                {
                    Act();
                }

                if (random.Next(4) == 0)
                {
                    throw new InvalidOperationException("a listener");
                }
            };
            registered.Add(self);
            field += self;
        }

        private void Remove(Action<int> listener)
        {
            field -= listener;
            registered.Remove(listener);
            ForgetInRounds(round => round.Remove(listener));
        }

        private void Clear()
        {
            field = null;
            registered.Clear();
            ForgetInRounds(round => round.Clear());
        }

        // RunOnce has cleared the field before its calls, so removals no longer affect the round.
        private void ForgetInRounds(Action<List<Action<int>>> forget)
        {
            if (!isOneShot)
            {
                rounds.ForEach(forget);
            }
        }

        private void StartRound()
        {
            rounds.Add([.. registered]);
            int round = rounds.Count;
            if (isOneShot)
            {
                registered.Clear();
                Callbacks.RunOnce(ref field, round);
            }
            else
            {
                Callbacks.Run(ref field, round);
            }

            isRight &= rounds[^1].Count == 0;
            rounds.RemoveAt(rounds.Count - 1);
        }
    }
}
