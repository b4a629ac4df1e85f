namespace Engine;

using System.Net.NetworkInformation;

/// <summary>How the machine is connected. Looked up once and after every change.</summary>
internal static class NetworkState
{
    private const int None = 0, Carrier = 1, Local = 2;

    private static volatile int _found = -1;

    /// <summary>The setting "Network" forces a value.</summary>
    public static int Current
    {
        get
        {
            if (Settings.Get("Network", -1) is >= None and <= Local and var forced)
                return forced;

            if (_found < 0)
            {
                _found = Look();
                NetworkChange.NetworkAddressChanged += (_, _) => _found = Look();
            }

            return _found;
        }
    }

    private static int Look()
    {
        // Without any other interface a server on this machine can still be reached.
        var found = Local;
        foreach (var link in NetworkInterface.GetAllNetworkInterfaces())
        {
            if (link.OperationalStatus != OperationalStatus.Up || link.NetworkInterfaceType == NetworkInterfaceType.Loopback)
                continue;

            if (link.NetworkInterfaceType is not (NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2))
                return Local;

            found = Carrier;
        }

        return found;
    }
}
