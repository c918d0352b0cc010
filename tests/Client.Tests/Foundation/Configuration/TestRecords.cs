using ProtoBuf;

namespace Client.Tests.Foundation.Configuration;

[ProtoContract(IgnoreUnknownSubTypes = true)]
public class Creature
{
    [ProtoMember(5)] public string Name { get; set; } = "";
}

/// <summary>Has no [ProtoContract], so its members are not serialized.</summary>
public class Walker : Creature
{
    public int Legs { get; set; }
}

[ProtoContract]
public class Dog : Walker
{
    [ProtoMember(1)] public int Age { get; set; }
    [ProtoMember(2)] public List<Toy> Toys { get; set; } = [];
}

[ProtoContract]
public class Toy : Creature
{
    [ProtoMember(1)] public int Price { get; set; }
}
