namespace Fablemarch.Server;

/// <summary>What is counted, by the numbers of the tables.</summary>
enum Contest
{
    /// <summary>Pages won.</summary>
    Feet = 1,

    /// <summary>Different heroes who won that day.</summary>
    Guests,

    /// <summary>Points of tales, in thousands.</summary>
    Tales,

    /// <summary>How often the tales that were won had been told before.</summary>
    Again,

    /// <summary>Points won on the Long Green.</summary>
    Green,

    /// <summary>The best round of a day on the bridge, in thousands.</summary>
    Candles,

    /// <summary>The best battle of a day against a colossal, in thousands.</summary>
    Giants,

    /// <summary>Parts taken off.</summary>
    Parts,

    /// <summary>Old marches beaten, the older the more.</summary>
    Stones,
}
