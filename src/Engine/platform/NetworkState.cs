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
                NetworkChange.NetworkAddressChanged += static (_, _) => _found = Look();
                _found = Look();
            }

            return _found;
        }
    }

    private static int Look()
    {
        try
        {
            var found = None;
            foreach (var link in NetworkInterface.GetAllNetworkInterfaces())
            {
                // Loopback and tunnels are up without knowing it.
                if (link.OperationalStatus is not (OperationalStatus.Up or OperationalStatus.Unknown))
                    continue;

                switch (link.NetworkInterfaceType)
                {
                    case NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2:
                        found = Carrier;
                        break;
                    case NetworkInterfaceType.Loopback: // a server on this machine can still be reached
                        found = found == None ? Local : found;
                        break;
                    default:
                        return Local;
                }
            }

            return found;
        }
        catch (NetworkInformationException)
        {
            // The system does not tell: let each connection find out for itself.
            return Local;
        }
    }
}
