namespace Fablemarch.Lobby;

/// <summary>
/// Rates the device from 0 to 8 points by its graphics memory, its processor speed, and its main memory, which counts
/// twice.
/// </summary>
public static class DeviceSpec
{
    [FixedName] public static int getDeviceSpecPoint()
    {
        var device = Loop.Current.Device;
        return Points(device.GraphicsMemory, 512, 1024) + Points(device.ProcessorSpeed, 1600, 2000)
            + 2 * Points(device.Memory, 2048, 3072);
    }

    /// <summary>Rates a property of the device from 0 to 2.</summary>
    static int Points(int value, int little, int enough)
    {
        if (value <= little) return 0;
        return value <= enough ? 1 : 2;
    }
}
